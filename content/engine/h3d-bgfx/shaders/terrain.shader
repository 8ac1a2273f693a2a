The ground. Open land comes from two pictures of the whole map, one with all light and one without the sun; roads come
from an atlas of tiles.

[[PARAMETERS]]

sampler2D albedoAmbientMap { Address = Clamp }
sampler2D albedoFullMap { Address = Clamp }
sampler2D detailMap {} // grain of sand, grass, snow and rock, one a channel
sampler2D albedoMap { Address = Clamp }
sampler2D lightmapMap { Address = Clamp  Filter = MinLinear | MagLinear }

[[CONTEXTS]]

context GEOMETRY
{
	VertexShader = VS
	PixelShader = FS
}

[[VS]]

#include "vertex.glsl"
#include "light.glsl"
#include "lightmap.glsl"

attribute vec3 a_position;
attribute vec4 a_normal;
attribute vec2 a_texcoord0;

varying highp vec2 v_texcoord;

#ifdef _F01_Baked
attribute vec4 a_color0;
varying vec4 v_grounds; // shares of sand, grass, snow and rock
varying highp vec2 v_place;
#endif

void main()
{
	vec4 position = worldMatrix() * vec4(a_position, 1.0);
	gl_Position = u_viewProj * position;
	v_texcoord = a_texcoord0;
	setLightmap(position.xyz);
#ifdef _F01_Baked
	v_grounds = a_color0;
	v_place = position.xz;
	setFog(position.xyz);
	setShadow(position.xyz, a_normal.xyz);
#else
	setLight(position.xyz, a_normal.xyz, vec3(1.0));
#endif
}

[[FS]]

#include "surface.glsl"
#include "shadow.glsl"

uniform sampler2D lightmapMap;

varying highp vec2 v_texcoord;
varying vec2 v_lightmap;

#ifdef _F01_Baked
uniform sampler2D albedoAmbientMap;
uniform sampler2D albedoFullMap;
uniform sampler2D detailMap;
varying vec4 v_grounds;
varying highp vec2 v_place;
#else
uniform sampler2D albedoMap;
varying vec3 v_ambient;
varying vec3 v_sun;
#endif

void main()
{
	vec3 softShadow = texture2D(lightmapMap, v_lightmap).rgb;
	vec3 sun = softShadow * sunlight();
#ifdef _F01_Baked
	vec3 colour = mix(texture2D(albedoAmbientMap, v_texcoord).rgb, texture2D(albedoFullMap, v_texcoord).rgb, sun);
#ifndef _DISABLE_NORMAL_AND_PARALLAX // small devices also do without grain
	vec4 grain = texture2D(detailMap, v_place * 0.11) + texture2D(detailMap, v_place.yx * 0.023);
	colour *= dot(grain, v_grounds);
#endif
#else
	vec3 colour = texture2D(albedoMap, v_texcoord).rgb * (v_ambient + v_sun * sun);
#endif
	// Things also keep the light of the sky from the ground below them.
	gl_FragColor = finished(colour * (0.7 + 0.3 * softShadow), 0.0);
}
