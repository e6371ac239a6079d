#pragma once

enum class Beam { Off, Low, High }; // of the headlamps
