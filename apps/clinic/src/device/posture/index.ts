export type Posture = { posture: 'continuous' | 'folded'; segments: number };

/** Phones don't report their hinge to the application yet: they count as flat. */
export const followPosture = (_listener: (posture: Posture) => void) => () => {};
