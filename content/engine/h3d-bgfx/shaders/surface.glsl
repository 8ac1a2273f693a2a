// How the colour of a pixel becomes that of the picture.

uniform vec4 uview_fogColor;

varying float v_fog;

// Lays the fog over it and bends the brightest colours softly below white. `glow` is the share that blooms.
vec4 finished(vec3 colour, float glow)
{
	colour = mix(colour, uview_fogColor.rgb, v_fog);
	vec3 excess = clamp(colour - 0.8, 0.0, 0.4);
	colour = min(colour, 0.8) + excess - 1.25 * excess * excess;
#ifdef _FLAG_BLOOM
	return vec4(colour, glow); // read by the bloom
#else
	return vec4(colour, 1.0);
#endif
}
