Only costs time, to measure how fast the device fills the screen. It is loaded before the level of detail is known, and
keeps the definitions of that moment, so nothing else may live in this file.

[[PARAMETERS]]

float4 diffuseColor = {0, 0, 0, 0.04}

[[CONTEXTS]]

context FILL
{
	VertexShader = VS
	PixelShader = FS
	DepthTest = Disabled
	DepthWrite = false
	CullMode = None
	BlendMode = Alpha
}

[[VS]]

attribute vec3 a_position;

void main()
{
	gl_Position = vec4(a_position.xy * 2.0 - 1.0, 0.0, 1.0);
}

[[FS]]

uniform vec4 diffuseColor;

void main()
{
	gl_FragColor = diffuseColor;
}
