#pragma once

class cBulletTrail
{};
