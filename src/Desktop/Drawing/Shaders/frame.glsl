// What one view needs, the same for all its shaders. Places are relative to the view's origin.
layout(std140) uniform Frame {
    mat4 uLookAndLens;
    mat4 uLook;
    mat4 uLight;        // as the sun sees it
    mat4 uOnShadow;     // where a place lies in the shadow picture, whose edge is lit: it stands for all beyond
    vec4 uEye;          // place, time
    vec4 uSun;          // direction towards the sun
    vec4 uSunColour;
    vec4 uAbove;        // light from everywhere, for faces that look up
    vec4 uBelow;        // and down
    vec4 uBounce;       // what sunlit walls throw back
    vec4 uBounceWay;    // and from where
    vec4 uHaze;         // density, thinning with height, density that grows with distance, start
    vec4 uHazeAway;     // colour of the haze away from the sun, even growth for each metre
    vec4 uHazeAtSun;    // and towards it, the most that haze hides
    vec4 uZenith;
    vec4 uMiddle;
    vec4 uHeights;      // corner of the height picture, 1 / its size
    vec4 uPicture;      // width, height, 1 / size of the shadow picture, number of lamps
    vec4 uLampPlace[8]; // place, range
    vec4 uLampColour[8];
};
