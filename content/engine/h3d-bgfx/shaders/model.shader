Everything that stands in the world. Painted models carry their colours in the vertices, with the share of the sky that
reaches the corner as alpha.

[[PARAMETERS]]

float4 diffuseColor = {1, 1, 1, 1} // alpha: what is left while disintegrating
float4 localTime = {0, 1, 0, 0}    // x: shifts the texture
float4 fillLight = {0, 0, 0, 0}    // x: light from the eye, for what must be made out whichever way the sun stands

sampler2D albedoMap {}
sampler2D colorMap { Filter = MinPoint | MagPoint | MipPoint }

[[CONTEXTS]]

context GEOMETRY
{
	VertexShader = VS_GEOMETRY
	PixelShader = FS_GEOMETRY
}

#if defined(_FLAG_SHADOWMAP) && !defined(_F03_Tinted) && !defined(_F04_Glowing) && !defined(_F05_Unlit) && !defined(_F08_Burning)
context SHADOWMAP
{
	VertexShader = VS_SHADOWMAP
	PixelShader = FS_SHADOWMAP
	RgbWrite = false
	AlphaWrite = false
	CullMode = None
}
#endif

[[VS_GEOMETRY]]

#include "vertex.glsl"
#include "light.glsl"

attribute vec3 a_position;
attribute vec4 a_normal;

uniform vec4 diffuseColor;
uniform vec4 fillLight;

varying float v_glow;

#ifdef _F25_VoxelColoring
attribute vec4 a_color0;
#endif

#ifdef _F01_Textured
attribute vec2 a_texcoord0;
uniform vec4 localTime;
varying highp vec2 v_texcoord;
#endif

#ifdef _F06_Palette
attribute vec2 a_texcoord1;
varying vec2 v_palette; // x: colour, y: share of the sky
#endif

#ifdef _F17_Disintegration
varying highp vec4 v_remains; // position, share that is left
#endif

#ifdef _F08_Burning
// A puff of an explosion. The more its tint exceeds 1, the more of it is fire, and the rest is smoke.
void burn(vec3 tint, float size, float facing)
{
	float strength = max(tint.r, tint.g);
	float fire = clamp(strength * 4.0 - 4.0, 0.0, 1.0);

	// Powers of an orange run from white to red. A puff is hottest in its middle, and embers are cooler.
	// The last digits of the size are a puff's own dice: no two burn alike, and they flicker as they shrink.
	float heat = min(size, 1.0) * 0.15 + facing * facing * 0.25 + fract(size * 7.0) * 0.6;
	heat *= clamp(strength - 1.0, 0.0, 1.0);
	vec3 flame = pow(tint / max(strength, 1.0), vec3(exp2(3.0 - 5.0 * heat)));

	// Light goes through smoke: with a dark side it would look like rock.
	vec3 smoke = tint * (uview_lightAmbientTop.rgb + uview_sunColor.rgb * 0.45) + v_sun * 0.3;
	v_ambient = mix(smoke, flame, fire);
	v_sun = vec3(0.0);
	v_glow = fire * heat * heat * 0.6;
}
#endif

void main()
{
	mat4 world = worldMatrix();
#ifdef _F03_Tinted
	// A drop that has landed is pulled wider and wider. It gives way less and less, or a few would flood the road.
	float spread = sqrt(length(world[0].xyz) / max(length(world[1].xyz), 0.001));
	vec4 position = world * vec4(a_position / vec3(spread, spread * spread, spread), 1.0);
#else
	vec4 position = world * vec4(a_position, 1.0);
#endif
	vec3 normal = normalize((world * vec4(a_normal.xyz, 0.0)).xyz);
	vec4 values = instanceValues();
	gl_Position = u_viewProj * position;

	vec3 colour = diffuseColor.rgb;
#ifdef _F25_VoxelColoring
	colour *= a_color0.rgb * a_color0.a;
#endif
#ifdef _F03_Tinted
	colour *= values.rgb * (0.45 + 0.55 / spread); // and dries
#endif
#ifdef _F08_Burning
	colour *= values.rgb;
#endif
	setLight(position.xyz, normal, colour);
	float facing = max(dot(normal, u_invView[2].xyz), 0.0);
	v_ambient += colour * fillLight.x * facing;

	v_glow = 0.0;
#ifdef _F02_Flashing
	v_ambient += values.x * vec3(0.9, 0.75, 0.6); // x: how strong the flash of a hit still is
#endif
#ifdef _F08_Burning
	burn(values.rgb, length(world[0].xyz), facing);
#endif
#ifdef _F04_Glowing
	v_ambient = colour * 1.05;
	v_sun = vec3(0.0);
	v_glow = 0.6;
#endif
#ifdef _F05_Unlit
	v_ambient = colour;
	v_sun = vec3(0.0);
	v_fog = 0.0;
#endif

#ifdef _F01_Textured
	v_texcoord = a_texcoord0 + vec2(localTime.x + values.w, 0.0); // w: skin, where the texture holds several
#endif
#ifdef _F06_Palette
	v_palette = a_texcoord1;
#endif
#ifdef _F17_Disintegration
	v_remains = vec4(a_position, diffuseColor.a);
#endif
}

[[FS_GEOMETRY]]

#include "surface.glsl"
#include "shadow.glsl"

varying vec3 v_ambient;
varying vec3 v_sun;
varying float v_glow;

#ifdef _F01_Textured
uniform sampler2D albedoMap;
varying highp vec2 v_texcoord;
#endif

#ifdef _F06_Palette
uniform sampler2D colorMap;
varying vec2 v_palette;
#endif

#ifdef _F17_Disintegration
varying highp vec4 v_remains;
#endif

void main()
{
#ifdef _F17_Disintegration
	// Crumbles in cubes of a quarter metre.
	highp float chance = fract(sin(dot(floor(v_remains.xyz * 4.0 + 0.01), vec3(12.9898, 78.233, 37.719))) * 43758.547);
	if (chance >= v_remains.w)
		discard;
#endif
	vec3 colour = v_ambient + v_sun * sunlight();
#ifdef _F01_Textured
	vec4 texel = texture2D(albedoMap, v_texcoord);
	colour *= texel.rgb;
#ifdef _F07_CutOut
	if (texel.a < 0.5)
		discard;
#endif
#endif
#ifdef _F06_Palette
	colour *= texture2D(colorMap, vec2(v_palette.x, 0.0)).rgb * v_palette.y;
#endif
	gl_FragColor = finished(colour, v_glow);
}

[[VS_SHADOWMAP]]

#include "vertex.glsl"

attribute vec3 a_position;

void main()
{
	gl_Position = u_viewProj * (worldMatrix() * vec4(a_position, 1.0));
}

[[FS_SHADOWMAP]]

void main()
{
	gl_FragColor = vec4(0.0);
}
