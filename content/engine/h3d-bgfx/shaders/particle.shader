Particles. The particle kit sets the blending itself and binds its picture to the first texture unit.

[[PARAMETERS]]

[[CONTEXTS]]

context GEOMETRY
{
	VertexShader = VS
	PixelShader = FS
	BlendMode = Alpha
	DepthWrite = false
	AlphaWrite = false
	CullMode = None
}

[[VS]]

#include "fog.glsl"

uniform mat4 u_viewProj;

attribute vec4 a_position;
attribute vec4 a_color0;
attribute vec2 a_texcoord0;

varying vec4 v_colour;
varying highp vec2 v_texcoord;

void main()
{
	gl_Position = u_viewProj * vec4(a_position.xyz, 1.0);
	v_colour = a_color0;
	v_texcoord = a_texcoord0;
	setFog(a_position.xyz);
}

[[FS]]

uniform sampler2D particleMap;
uniform vec4 uview_fogColor;
uniform vec4 u_fogMultiplierPyro; // x: 0 for light that is added, which fog can only take away

varying vec4 v_colour;
varying highp vec2 v_texcoord;
varying float v_fog;

void main()
{
	vec4 colour = texture2D(particleMap, v_texcoord) * v_colour;
	gl_FragColor = vec4(mix(colour.rgb, uview_fogColor.rgb * u_fogMultiplierPyro.x, v_fog), colour.a);
}
