Plants as upright pictures. All four corners of one lie at its root and are spread here, towards the camera.

[[PARAMETERS]]

sampler2D albedoMap { AddressV = Clamp } // four plants side by side
sampler2D lightmapMap { Address = Clamp  Filter = MinLinear | MagLinear }

[[CONTEXTS]]

context GEOMETRY
{
	VertexShader = VS
	PixelShader = FS
	CullMode = None
}

[[VS]]

#include "vertex.glsl"
#include "light.glsl"
#include "lightmap.glsl"

uniform vec4 uview_time;

attribute vec3 a_position;
attribute vec4 a_normal;    // x: its sign mirrors, y: size, z: which plant
attribute vec2 a_texcoord0; // the corner
attribute vec4 a_color0;    // half the light of an open place

varying highp vec2 v_texcoord;
varying vec3 v_light;

void main()
{
	vec4 position = worldMatrix() * vec4(a_position, 1.0);
	setLightmap(position.xyz);
	setFog(position.xyz);
	setShadow(position.xyz, vec3(0.0, 1.0, 0.0));

	// Seen from high above an upright plant would look flat, so it leans back.
	vec3 right = normalize(u_invView[0].xyz);
	vec3 up = normalize(vec3(0.0, 1.0, 0.0) + u_invView[1].xyz * 0.7);
	float size = a_normal.y * 3.8;
	float wind = sin(uview_time.x * 1.7 + position.x * 0.35 + position.z * 0.2) * 0.12 * a_texcoord0.y;
	position.xyz += right * ((a_texcoord0.x - 0.5) * size + wind) + up * (a_texcoord0.y * size * 0.95 - 0.05);
	gl_Position = u_viewProj * position;

	float across = a_normal.x < 0.0 ? 1.0 - a_texcoord0.x : a_texcoord0.x;
	v_texcoord = vec2((floor(a_normal.z * 4.0 + 0.5) + across) * 0.25, a_texcoord0.y);
	v_light = a_color0.rgb * 1.4; // blades never face the sun fully
}

[[FS]]

#include "surface.glsl"
#include "shadow.glsl"

uniform sampler2D albedoMap;
uniform sampler2D lightmapMap;

varying highp vec2 v_texcoord;
varying vec3 v_light;
varying highp vec2 v_lightmap;

void main()
{
	vec4 texel = texture2D(albedoMap, v_texcoord);
	if (texel.a < 0.35)
		discard;
	// Only half of the soft shadow counts: much of it is the plant's own.
	vec3 softShadow = texture2D(lightmapMap, v_lightmap).rgb;
	gl_FragColor = finished(texel.rgb * v_light * (0.6 + 0.4 * min(softShadow * 2.0, 1.0) * sunlight()), 0.0);
}
