#pragma once
//this file is generated. do not modify.
struct sLevelTemplateInfo
{
	unsigned int mNameHash;
	float mRadius; // sphere around (0,0,0)
} sTemplateInfos[] =
{
	{ 0x4fa7cc6a, 0.866f}, // waypoint
	{ 0x114f4783, 0.866f}, // npcMessage
	{ 0xae97fbc8, 1.828f}, // hpbox
	{ 0x3c784fe2, 3.669f}, // zombie_heavy
	{ 0x3a857f75, 0.000f}, // playerStartPos
};
