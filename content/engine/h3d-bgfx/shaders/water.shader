Still water in three flat tones, with foam along its shore. The vertex colour's red tells the depth: 0.47 at the shore, more where it is deeper.

[[PARAMETERS]]

sampler2D albedoMap {} // height of the waves
sampler2D lightmapMap { Address = Clamp  Filter = MinLinear | MagLinear }

[[CONTEXTS]]

context GEOMETRY
{
	VertexShader = VS
	PixelShader = FS
	BlendMode = Alpha
	DepthWrite = false
	AlphaWrite = false
}

[[VS]]

#include "vertex.glsl"
#include "fog.glsl"
#include "lightmap.glsl"

uniform vec4 uview_time;

attribute vec3 a_position;
attribute vec4 a_color0;

varying float v_depth;
varying highp vec4 v_waves; // two places in the picture of the waves
varying float v_swell; // moves the foam up and down the shore

void main()
{
	vec4 position = worldMatrix() * vec4(a_position, 1.0);
	gl_Position = u_viewProj * position;
	setFog(position.xyz);
	setLightmap(position.xyz);

	float time = uview_time.x;
	v_waves.xy = position.xz * 0.06 + time * vec2(0.02, 0.013);
	v_waves.zw = position.zx * 0.09 - time * vec2(0.017, 0.0);
	v_depth = a_color0.r;
	v_swell = 0.012 * sin(time * 1.3 + position.x * 0.11 + position.z * 0.07);
}

[[FS]]

#include "surface.glsl"

uniform sampler2D albedoMap;
uniform sampler2D lightmapMap;
uniform vec4 uview_sunColor;
uniform vec4 uview_lightAmbientTop;

varying float v_depth;
varying highp vec4 v_waves;
varying float v_swell;
varying highp vec2 v_lightmap;

const vec3 SHALLOW = vec3(0.33, 0.66, 0.6);
const vec3 MIDDLE = vec3(0.18, 0.52, 0.56);
const vec3 DEEP = vec3(0.12, 0.4, 0.5);
const vec3 FOAM = vec3(0.84, 0.92, 0.9);

float above(float level, float value)
{
	return smoothstep(level - 0.006, level + 0.006, value);
}

void main()
{
	float wave = texture2D(albedoMap, v_waves.xy).r + texture2D(albedoMap, v_waves.zw).r - 1.0;
	float depth = v_depth + wave * 0.05;
	vec3 colour = mix(mix(SHALLOW, MIDDLE, above(0.66, depth)), DEEP, above(0.9, depth));
	colour *= 1.0 + 0.09 * above(0.12, wave);

	float surf = depth + v_swell;
	float foam = max(1.0 - above(0.505, surf), 0.5 * (above(0.54, surf) - above(0.552, surf)));
	foam = max(foam, 0.5 * above(0.42, wave));

	vec3 softShadow = texture2D(lightmapMap, v_lightmap).rgb;
	vec3 light = uview_lightAmbientTop.rgb + uview_sunColor.rgb * 0.6 * softShadow;
	float opacity = max(clamp(v_depth * 1.3 - 0.1, 0.0, 0.94), foam * 0.9);
	gl_FragColor = vec4(finished(mix(colour, FOAM, foam) * light, 0.0).rgb, opacity);
}
