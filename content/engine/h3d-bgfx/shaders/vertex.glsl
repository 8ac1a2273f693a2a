// Where a vertex stands in the world, and the four values that the host gave its model.

uniform mat4 u_viewProj;
uniform mat4 u_model[BGFX_CONFIG_MAX_BONES];

#ifdef _F32_Skinned
attribute vec4 a_indices;
attribute vec4 a_weight;
#endif

#ifdef _F31_Batched
attribute vec4 a_indices;
uniform vec4 u_inst0[15];
#endif

// Vertices hold indices as bytes, which arrive as 0 to 1: integers would need another declaration on older devices.
int toIndex(float byte)
{
	return int(byte * 255.0 + 0.5);
}

mat4 worldMatrix()
{
#ifdef _F32_Skinned
	return u_model[toIndex(a_indices.x)] * a_weight.x + u_model[toIndex(a_indices.y)] * a_weight.y
	     + u_model[toIndex(a_indices.z)] * a_weight.z + u_model[toIndex(a_indices.w)] * a_weight.w;
#elif defined(_F31_Batched)
	return u_model[toIndex(a_indices.x)];
#else
	return u_model[0];
#endif
}

vec4 instanceValues()
{
#ifdef _F31_Batched
	return u_inst0[toIndex(a_indices.x)];
#else
	return vec4(0.0);
#endif
}
