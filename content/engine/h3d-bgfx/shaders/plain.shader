Shapes without light: decals, tracks, trails, flashes and whatever helps a developer.

[[PARAMETERS]]

float4 diffuseColor = {1, 1, 1, 1} // alpha only counts for what fades

sampler2D albedoMap {}
sampler2D albedo2Map {}

[[CONTEXTS]]

context GEOMETRY
{
	VertexShader = VS
	PixelShader = FS
	CullMode = None
#if defined(_F03_Blended) || defined(_F04_Added) || defined(_F05_Lightning)
	DepthWrite = false
	AlphaWrite = false
#endif
#ifdef _F03_Blended
	BlendMode = Alpha
#endif
#ifdef _F04_Added
	BlendMode = Func(SrcAlpha, One)
#endif
#ifdef _F05_Lightning
	BlendMode = Func(One, InvSrcAlpha)
#endif
}

[[VS]]

#include "vertex.glsl"
#include "fog.glsl"

attribute vec3 a_position;

uniform vec4 diffuseColor;

varying vec4 v_colour;

#ifdef _F01_Textured
attribute vec2 a_texcoord0;
varying highp vec2 v_texcoord;
#endif

#ifdef _F02_Painted
attribute vec4 a_color0;
#endif

void main()
{
	vec4 position = worldMatrix() * vec4(a_position, 1.0);
	gl_Position = u_viewProj * position;
	setFog(position.xyz);

	v_colour = vec4(diffuseColor.rgb, 1.0);
#ifdef _F02_Painted
	v_colour *= a_color0;
#endif
#ifdef _F06_Fading
	v_colour.a *= clamp(diffuseColor.a, 0.0, 1.0);
#endif
#ifdef _F01_Textured
	v_texcoord = a_texcoord0;
#endif
}

[[FS]]

#include "surface.glsl"

varying vec4 v_colour;

#ifdef _F01_Textured
uniform sampler2D albedoMap;
varying highp vec2 v_texcoord;
#endif

#ifdef _F05_Lightning
uniform sampler2D albedo2Map;
#endif

void main()
{
	vec4 colour = v_colour;
#ifdef _F01_Textured
	colour *= texture2D(albedoMap, v_texcoord);
#endif
	float alpha = colour.a;
#ifdef _F05_Lightning
	// The bolt covers what is behind it; its glow adds to that.
	colour.rgb = colour.rgb * alpha + texture2D(albedo2Map, v_texcoord).rgb * v_colour.a;
	gl_FragColor = vec4(colour.rgb, alpha);
#elif defined(_F04_Added)
	gl_FragColor = vec4(colour.rgb * (1.0 - v_fog), alpha);
#elif defined(_F03_Blended)
	gl_FragColor = vec4(finished(colour.rgb, 0.0).rgb, alpha);
#else
	gl_FragColor = finished(colour.rgb, 0.0);
#endif
}
