The ground. It comes from two pictures of the whole map, one with all light and one without the sun; they are too
coarse for roads, which are drawn here from a third picture, of distances. A map that is being edited has no such
pictures, and shows an atlas of tiles.

[[PARAMETERS]]

sampler2D albedoAmbientMap { Address = Clamp }
sampler2D albedoFullMap { Address = Clamp }
sampler2D roadMap { Address = Clamp } // how far outside the tar, how far from the middle line, black beside its dashes
sampler2D wearMap {} // tone of the tar, and two kinds of noise
sampler2D detailMap {} // grain of sand, grass, snow and rock, one a channel
sampler2D albedoMap { Address = Clamp }
sampler2D lightmapMap { Address = Clamp  Filter = MinLinear | MagLinear }
float4 mapScale = {0.002, 0.002, 0, 0} // 1 / metres along x and z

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

varying highp vec2 v_texcoord;

#ifdef _F01_Baked
uniform vec4 mapScale;
attribute vec4 a_color0;
varying vec4 v_grounds; // shares of sand, grass, snow and rock
varying highp vec4 v_place; // x and z; a metre in the map's pictures
#else
attribute vec2 a_texcoord0;
#endif

void main()
{
	vec4 position = worldMatrix() * vec4(a_position, 1.0);
	gl_Position = u_viewProj * position;
	setLightmap(position.xyz);
#ifdef _F01_Baked
	v_grounds = a_color0;
	v_place = vec4(position.xz, mapScale.xy);
	v_texcoord = 0.5 + position.xz * mapScale.xy * vec2(1.0, -1.0);
	setFog(position.xyz);
	setShadow(position.xyz, a_normal.xyz);
#else
	v_texcoord = a_texcoord0;
	setLight(position.xyz, a_normal.xyz, vec3(1.0));
#endif
}

[[FS]]

#include "surface.glsl"
#include "shadow.glsl"

uniform sampler2D lightmapMap;

varying highp vec2 v_texcoord;
varying highp vec2 v_lightmap;

#ifdef _F01_Baked
uniform sampler2D albedoAmbientMap;
uniform sampler2D albedoFullMap;
uniform sampler2D roadMap;
uniform sampler2D wearMap;
uniform sampler2D detailMap;
uniform highp vec4 uview_lightAmbientTop; // as precise as for the vertices, or the two do not link
varying vec4 v_grounds;
varying highp vec4 v_place;

const vec3 TAR = vec3(0.36, 0.33, 0.32);
const vec3 PAINT = vec3(0.9, 0.83, 0.64);
const float ROAD_RANGE = 8.0; // metres from black to white

// 1 where a distance in metres is below 0, with an edge about a pixel wide.
float within(float metres, float pixel)
{
	return clamp(0.5 - metres / pixel, 0.0, 1.0);
}

// Its colour, and how much of it shows under the sand that has blown over its edges.
vec4 road(vec3 wear)
{
	vec3 map = texture2D(roadMap, v_texcoord).rgb;
	vec2 metres = (map.rg - 0.5) * ROAD_RANGE;
	float pixel = 0.02 + 0.0014 / gl_FragCoord.w;
	float lines = max(within(abs(metres.x + 0.6) - 0.09, pixel), within(max(abs(metres.y) - 0.1, map.b * 0.5 - 0.25), pixel));
	vec3 colour = mix(TAR * wear.r * 2.0, PAINT, lines * 0.85 * smoothstep(0.3, 0.42, wear.b));
	return vec4(colour, within(metres.x + max(wear.g - 0.45, 0.0) * 1.8, pixel));
}

vec3 ground(vec3 sun)
{
	// Straying from its place turns the blur between two texels into a ragged border.
	vec3 wear = texture2D(wearMap, v_place.xy / 24.0).rgb;
	highp vec2 place = v_texcoord + (wear.gb - 0.5) * v_place.zw * 1.2;
	vec3 shade = texture2D(albedoAmbientMap, place).rgb;
	vec3 lit = mix(shade, texture2D(albedoFullMap, place).rgb, sun);

	// The two pictures differ only by the sun, so they tell how much of it a road gets here.
	vec4 tar = road(wear);
	vec3 light = uview_lightAmbientTop.rgb * lit / max(shade, 0.02);
	lit *= 2.0 * dot(texture2D(detailMap, v_place.xy / 16.0), v_grounds);
	return mix(lit, tar.rgb * light, tar.a);
}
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
	vec3 colour = ground(sun);
#else
	vec3 colour = texture2D(albedoMap, v_texcoord).rgb * (v_ambient + v_sun * sun);
#endif
	// Things also keep the light of the sky from the ground below them.
	gl_FragColor = finished(colour * (0.7 + 0.3 * softShadow), 0.0);
}
