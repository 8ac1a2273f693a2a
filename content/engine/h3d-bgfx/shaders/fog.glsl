// How much of the fog's colour lies over a vertex.

uniform mat4 u_invView;
uniform vec4 uview_fogDensity; // 1 / distance of full fog, power of the curve

varying float v_fog;

void setFog(vec3 position)
{
	v_fog = pow(clamp(distance(position, u_invView[3].xyz) * uview_fogDensity.x, 0.0, 1.0), uview_fogDensity.y);
}
