#pragma once

// Everything that a screen is written with.
#include "AdaptiveGrid.h"
#include "Button.h"
#include "Canvas.h"
#include "Context.h"
#include "Drawing.h"
#include "EnvironmentKeys.h"
#include "FirstThatFits.h"
#include "Glass.h"
#include "Image.h"
#include "MovingMesh.h"
#include "Shape.h"
#include "Stack.h"
#include "Symbol.h"
#include "Text.h"
#include "Toggle.h"
#include "View.h"
