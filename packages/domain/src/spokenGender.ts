/** How people are addressed. Their profiles store one letter. */
export type SpokenGender = 'male' | 'female';

const words: Readonly<Record<string, SpokenGender>> = { m: 'male', f: 'female' };

export const spokenGenderOf = (stored: string | null | undefined): SpokenGender | null => words[stored ?? ''] ?? null;
