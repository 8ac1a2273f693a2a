// What the shadow map says about a pixel.

#ifdef _FLAG_SHADOWMAP
uniform highp sampler2D shadowMap;
uniform highp vec4 shadowMapSize; // x: texels along a side

varying highp vec4 v_shadow;

float litAt(highp vec2 place)
{
	return step(v_shadow.z, texture2D(shadowMap, place).x);
}

// The share of the sun that arrives: the four nearest texels, blended by distance.
float sunlight()
{
	highp float texel = 1.0 / shadowMapSize.x;
	highp vec2 at = v_shadow.xy * shadowMapSize.x - 0.5;
	highp vec2 corner = (floor(at) + 0.5) * texel;
	highp vec2 blend = fract(at);
	float below = mix(litAt(corner), litAt(corner + vec2(texel, 0.0)), blend.x);
	float above = mix(litAt(corner + vec2(0.0, texel)), litAt(corner + vec2(texel, texel)), blend.x);
	return mix(1.0, mix(below, above, blend.y), v_shadow.w);
}
#else
float sunlight()
{
	return 1.0;
}
#endif
