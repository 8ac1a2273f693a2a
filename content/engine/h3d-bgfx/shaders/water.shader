Still water with small waves. The vertex colour's red tells the depth: 0.47 at the shore, more where it is deeper.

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
varying highp vec3 v_toEye;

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
	v_toEye = u_invView[3].xyz - position.xyz;
}

[[FS]]

#include "surface.glsl"

uniform sampler2D albedoMap;
uniform sampler2D lightmapMap;
uniform vec4 uview_sunDirection;
uniform vec4 uview_sunColor;

varying float v_depth;
varying highp vec4 v_waves;
varying highp vec3 v_toEye;
varying vec2 v_lightmap;

void main()
{
	vec2 slope = vec2(texture2D(albedoMap, v_waves.xy).r, texture2D(albedoMap, v_waves.zw).r) - 0.5;
	vec3 normal = normalize(vec3(slope.x, 1.0, slope.y));
	vec3 toEye = normalize(v_toEye);
	float mirror = pow(clamp(1.0 - dot(normal, toEye), 0.0, 1.0), 3.0);
	float sparkle = smoothstep(0.992, 0.996, dot(normal, normalize(toEye + uview_sunDirection.xyz)));

	vec3 colour = mix(vec3(0.22, 0.42, 0.40), vec3(0.05, 0.17, 0.24), clamp(v_depth * 1.6 - 0.7, 0.0, 1.0));
	colour = mix(colour, uview_fogColor.rgb, 0.15 + 0.6 * mirror);
	float shore = v_depth + (slope.x + slope.y) * 0.12;
	colour += 0.35 * smoothstep(0.42, 0.47, shore) * (1.0 - smoothstep(0.47, 0.56, shore));
	colour = colour * (0.5 + 0.5 * texture2D(lightmapMap, v_lightmap).rgb) + 0.3 * sparkle * uview_sunColor.rgb;
	gl_FragColor = vec4(finished(colour, 0.0).rgb, clamp((v_depth - 0.3) * 2.2, 0.0, 0.93));
}
