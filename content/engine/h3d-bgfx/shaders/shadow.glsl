// What the shadow map says about a pixel.

#ifdef _FLAG_SHADOWMAP
uniform highp sampler2D shadowMap;
uniform highp vec4 shadowMapSize; // x: texels along a side

varying highp vec4 v_shadow;

float litAt(highp vec2 place)
{
	return step(v_shadow.z, texture2D(shadowMap, place).x);
}

// The share of the sun that arrives, softened over two texels: what nine of them say, blended by distance.
float sunlight()
{
	highp float texel = 1.0 / shadowMapSize.x;
	highp vec2 at = v_shadow.xy * shadowMapSize.x;
	highp vec2 middle = (floor(at) + 0.5) * texel;
	highp vec2 share = fract(at);
	vec3 across = vec3(1.0 - share.x, 1.0, share.x) * 0.5;
	vec3 along = vec3(1.0 - share.y, 1.0, share.y) * 0.5;
	float lit = 0.0;
	for (int row = 0; row < 3; ++row)
	{
		highp vec2 place = middle + vec2(0.0, float(row - 1) * texel);
		vec3 three = vec3(litAt(place - vec2(texel, 0.0)), litAt(place), litAt(place + vec2(texel, 0.0)));
		lit += dot(three, across) * along[row];
	}
	return mix(1.0, lit, v_shadow.w);
}
#else
float sunlight()
{
	return 1.0;
}
#endif
