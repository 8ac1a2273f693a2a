// The light on a vertex. Our faces are flat, so it is the same on a whole face and pixels only add it up. What the sun
// gives comes separately, since a shadow takes it away.

#include "fog.glsl"

uniform vec4 uview_sunDirection; // towards the sun
uniform vec4 uview_sunColor;
uniform vec4 uview_lightAmbientTop;
uniform vec4 uview_lightAmbientBottom;
uniform vec4 uview_lightAmbientSideVariance; // x, z: by how much faces towards these axes are brighter

varying vec3 v_ambient;
varying vec3 v_sun;

#ifdef _FLAG_SHADOWMAP
uniform mat4 shadowMats;
uniform vec4 shadowSplitDists;    // x: how far the shadow map reaches
uniform highp vec4 shadowMapSize; // x: texels along a side

varying highp vec4 v_shadow; // place in the shadow map, share of its shadows that is left at this distance
#endif

void setShadow(vec3 position, vec3 normal)
{
#ifdef _FLAG_SHADOWMAP
	// Lifted off the face by two texels, or the face would shade itself.
	float perMetre = length(vec3(shadowMats[0].x, shadowMats[1].x, shadowMats[2].x)) * shadowMapSize.x;
	vec4 place = shadowMats * vec4(position + normal * 2.0 / perMetre, 1.0);
	float depth = dot(u_invView[3].xyz - position, u_invView[2].xyz);
	v_shadow = vec4(place.xy, place.z * 0.5 + 0.5, clamp((shadowSplitDists.x - depth) * 0.2, 0.0, 1.0));
#endif
}

void setLight(vec3 position, vec3 normal, vec3 colour)
{
	vec3 ambient = mix(uview_lightAmbientBottom.rgb, uview_lightAmbientTop.rgb, normal.y * 0.5 + 0.5);
	v_ambient = colour * ambient * (1.0 + dot(normal.xz, uview_lightAmbientSideVariance.xy));
	v_sun = colour * uview_sunColor.rgb * max(dot(normal, uview_sunDirection.xyz), 0.0);
	setFog(position);
	setShadow(position, normal);
}
