Draws the soft shadows and lights of the ground into the picture that follows the camera.

[[PARAMETERS]]

sampler2D castersMap { Address = Clamp }

[[CONTEXTS]]

context AO
{
	VertexShader = VS
	PixelShader = FS_AO
	BlendMode = Multiply
	DepthTest = Disabled
	DepthWrite = false
	CullMode = None
}

context LIGHT
{
	VertexShader = VS
	PixelShader = FS_LIGHT
	BlendMode = Add
	DepthTest = Disabled
	DepthWrite = false
	CullMode = None
}

[[VS]]

#include "lightmap.glsl"

attribute vec2 a_position; // x and z in the world
attribute vec2 a_texcoord0;
attribute vec3 a_texcoord1; // of a shadow: its strength; of a light: its colour

varying highp vec2 v_texcoord;
varying vec3 v_strength;

void main()
{
	setLightmap(vec3(a_position.x, 0.0, a_position.y));
	gl_Position = vec4(v_lightmap * 2.0 - 1.0, 0.0, 1.0);
	v_texcoord = a_texcoord0;
	v_strength = a_texcoord1;
}

[[FS_AO]]

uniform sampler2D castersMap;

varying highp vec2 v_texcoord;
varying vec3 v_strength;

void main()
{
	float shadow = clamp(texture2D(castersMap, v_texcoord).a * v_strength.x, 0.0, 1.0);
	gl_FragColor = vec4(vec3(1.0 - shadow), 1.0);
}

[[FS_LIGHT]]

varying highp vec2 v_texcoord;
varying vec3 v_strength;

void main()
{
	vec2 offset = v_texcoord * 2.0 - 1.0;
	float fall = max(1.0 - dot(offset, offset), 0.0);
	gl_FragColor = vec4(v_strength * fall * fall, 1.0);
}
