export type Orientation = 'portrait' | 'any';

/** A browser's window turns as its owner likes. */
export const lockOrientation = async (_orientation: Orientation): Promise<void> => {};
