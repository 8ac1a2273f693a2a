What happens to the finished picture, drawn as one triangle over the whole target.

[[PARAMETERS]]

float4 bloomParams = {1, 0, 0, 1}         // brightness from which everything blooms, added brightness, share of grey, -
float4 coloringPfxParams = {0, 0, 0, 1}   // shift of red, green and blue; brightness

sampler2D sceneMap { Address = Clamp  Filter = MinLinear | MagLinear }
sampler2D bloomMap { Address = Clamp  Filter = MinLinear | MagLinear }
sampler2D haloMap { Address = Clamp  Filter = MinLinear | MagLinear }
sampler2D vignetteMap { Address = Clamp }

[[CONTEXTS]]

// The light that spills over: a quarter of the picture's size.
context BLOOM
{
	VertexShader = VS
	PixelShader = FS_BLOOM
	DepthTest = Disabled
	DepthWrite = false
	CullMode = None
}

// The same, spread far.
context HALO
{
	VertexShader = VS
	PixelShader = FS_HALO
	DepthTest = Disabled
	DepthWrite = false
	CullMode = None
}

context FINAL
{
	VertexShader = VS
	PixelShader = FS_FINAL
	DepthTest = Disabled
	DepthWrite = false
	CullMode = None
}

[[VS]]

attribute vec3 a_position;

varying highp vec2 v_texcoord;

void main()
{
	v_texcoord = a_position.xy;
	gl_Position = vec4(a_position.xy * 2.0 - 1.0, 0.0, 1.0);
}

[[FS_BLOOM]]

uniform sampler2D sceneMap;
uniform vec4 bloomParams;
uniform highp vec4 u_viewTexel;

varying highp vec2 v_texcoord;

vec3 spillAt(highp vec2 place)
{
	vec4 scene = texture2D(sceneMap, place);
	return scene.rgb * scene.a + max(scene.rgb - bloomParams.x, 0.0) * 2.0;
}

void main()
{
	// Between four pixels each, so all sixteen below this one count.
	highp vec2 between = u_viewTexel.xy * 0.25;
	vec3 light = spillAt(v_texcoord + between) + spillAt(v_texcoord - between)
	           + spillAt(v_texcoord + vec2(between.x, -between.y)) + spillAt(v_texcoord + vec2(-between.x, between.y));
	light = light * 0.25 + bloomParams.y;
	gl_FragColor = vec4(mix(light, vec3(dot(light, vec3(0.3, 0.59, 0.11))), bloomParams.z), 1.0);
}

[[FS_HALO]]

uniform sampler2D bloomMap;
uniform highp vec4 u_viewTexel;

varying highp vec2 v_texcoord;

void main()
{
	vec3 light = vec3(0.0);
	for (int i = 0; i < 16; ++i)
	{
		// A sunflower of samples covers a disc evenly.
		float radius = sqrt(float(i) + 0.5) * 1.6;
		float angle = float(i) * 2.4;
		light += texture2D(bloomMap, v_texcoord + vec2(cos(angle), sin(angle)) * radius * u_viewTexel.xy).rgb;
	}
	gl_FragColor = vec4(light / 16.0, 1.0);
}

[[FS_FINAL]]

uniform sampler2D sceneMap;
uniform vec4 coloringPfxParams;

#ifdef _FLAG_BLOOM
uniform sampler2D bloomMap;
#ifndef _FLAG_BLOOM_NO_BLUR
uniform sampler2D haloMap;
#endif
#endif

#ifdef _FLAG_VIGNETTE
uniform sampler2D vignetteMap;
#endif

varying highp vec2 v_texcoord;

#ifdef _FLAG_SHADOWMAP
// The strongest devices also get smooth edges: across one, the picture is blended along its direction.
uniform highp vec4 u_viewTexel;

float brightnessAt(highp vec2 place)
{
	return dot(texture2D(sceneMap, place).rgb, vec3(0.3, 0.59, 0.11));
}

vec3 sceneColour()
{
	highp vec2 texel = u_viewTexel.xy;
	vec3 centre = texture2D(sceneMap, v_texcoord).rgb;
	vec4 corners = vec4(brightnessAt(v_texcoord + vec2(-texel.x, texel.y)), brightnessAt(v_texcoord + texel),
	                    brightnessAt(v_texcoord - texel), brightnessAt(v_texcoord + vec2(texel.x, -texel.y)));
	vec2 edge = vec2(corners.z + corners.w - corners.x - corners.y, corners.x + corners.z - corners.y - corners.w);
	float steepness = min(abs(edge.x), abs(edge.y)) + 0.03;
	highp vec2 direction = clamp(edge / steepness, -4.0, 4.0) * texel;

	vec3 near = 0.5 * (texture2D(sceneMap, v_texcoord - direction * 0.1667).rgb
	                 + texture2D(sceneMap, v_texcoord + direction * 0.1667).rgb);
	vec3 far = 0.5 * near + 0.25 * (texture2D(sceneMap, v_texcoord - direction * 0.5).rgb
	                              + texture2D(sceneMap, v_texcoord + direction * 0.5).rgb);
	// Too far along, and the blend picks up what doesn't belong to the edge.
	float middle = dot(centre, vec3(0.3, 0.59, 0.11));
	float low = min(middle, min(min(corners.x, corners.y), min(corners.z, corners.w)));
	float high = max(middle, max(max(corners.x, corners.y), max(corners.z, corners.w)));
	float blended = dot(far, vec3(0.3, 0.59, 0.11));
	return blended < low || blended > high ? near : far;
}
#else
vec3 sceneColour()
{
	return texture2D(sceneMap, v_texcoord).rgb;
}
#endif

void main()
{
	vec3 colour = sceneColour();
#ifdef _FLAG_BLOOM
#ifdef _FLAG_BLOOM_NO_BLUR
	colour += texture2D(bloomMap, v_texcoord).rgb * 0.6;
#else
	colour += texture2D(bloomMap, v_texcoord).rgb * 0.4 + texture2D(haloMap, v_texcoord).rgb * 0.6;
#endif
#endif
	vec3 grey = vec3(dot(colour, vec3(0.3333)));
	colour = mix(grey, colour, 1.12) * (1.0 + coloringPfxParams.rgb) * coloringPfxParams.a;
#ifdef _FLAG_VIGNETTE
	colour *= texture2D(vignetteMap, v_texcoord).rgb;
#endif
	gl_FragColor = vec4(colour, 1.0);
}
