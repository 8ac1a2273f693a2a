// Where a vertex lies in the picture of the soft shadows that follows the camera.

uniform vec4 terrainLightmapUVTransform[2];

varying highp vec2 v_lightmap;

void setLightmap(vec3 position)
{
	vec4 place = vec4(position.xz, 1.0, 0.0);
	v_lightmap = vec2(dot(terrainLightmapUVTransform[0], place), dot(terrainLightmapUVTransform[1], place));
}
