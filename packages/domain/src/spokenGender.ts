import type { Enum } from './enums.ts';

/** How people are addressed. Their profiles store one letter. */
export const SPOKEN_GENDERS = ['male', 'female'] as const;
export type SpokenGender = (typeof SPOKEN_GENDERS)[number];

/** The letter that profiles store for each. */
export const GENDER_LETTERS: Readonly<Record<string, Enum<'user_gender'>>> = { male: 'm', female: 'f' };

const words: Readonly<Record<string, SpokenGender>> = { m: 'male', f: 'female' };

export const spokenGenderOf = (stored: string | null | undefined): SpokenGender | null => words[stored ?? ''] ?? null;
