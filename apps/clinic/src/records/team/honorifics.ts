import type { Enum } from '@quorvelane/domain/enums';
import { type SpokenGender, spokenGenderOf } from '@quorvelane/domain/spokenGender';
import { forReader, gendered } from '#/library/user/gendered';

type Honorific = {
  /** The title as invitations store it. Two honorifics share "dr"; the gender tells them apart. */
  title: Enum<'user_title'>;
  gender: SpokenGender;
  /** For texts about the person. */
  label: string;
  /** For texts that address the person. */
  vocative: string;
};

export const HONORIFICS = {
  mr: { title: 'mr', gender: 'male', label: 'السيد', vocative: 'سيد' },
  mrs: { title: 'mrs', gender: 'female', label: 'السيدة', vocative: 'سيدة' },
  miss: { title: 'miss', gender: 'female', label: 'الآنسة', vocative: 'آنسة' },
  dr_m: { title: 'dr', gender: 'male', label: 'الدكتور', vocative: 'دكتور' },
  dr_f: { title: 'dr', gender: 'female', label: 'الدكتورة', vocative: 'دكتورة' },
} as const satisfies Record<string, Honorific>;

export type HonorificKey = keyof typeof HONORIFICS;
export type HonorificTitle = Honorific['title'];

export const ALL_HONORIFICS: readonly HonorificKey[] = ['mr', 'mrs', 'miss', 'dr_m', 'dr_f'];
export const DOCTOR_FIRST_HONORIFICS: readonly HonorificKey[] = ['dr_m', 'dr_f', 'mr', 'mrs', 'miss'];

export const honorificsForRole = (role: string | null | undefined): readonly HonorificKey[] => {
  if (role === 'doctor') return ['dr_m', 'dr_f'];
  if (role === 'assistant') return ['mr', 'mrs', 'miss'];
  return ALL_HONORIFICS;
};

/** Reads a stored gender: invitations store "female", profiles "f". */
export const normalizeGender = (text: string | null | undefined): SpokenGender | null =>
  text === 'male' || text === 'female' ? text : spokenGenderOf(text);

export const honorificFrom = (
  title: string | null | undefined,
  gender: string | null | undefined,
): HonorificKey | null => {
  if (title === 'dr') return normalizeGender(gender) === 'female' ? 'dr_f' : 'dr_m';
  return title === 'mr' || title === 'mrs' || title === 'miss' ? title : null;
};

/** The title that fits a person after their gender was changed. */
export const titleForGender = <Title extends HonorificTitle | '' | null>(
  title: Title,
  gender: SpokenGender | '' | null,
) => {
  if (gender === 'female' && title === 'mr') return 'mrs';
  if (gender === 'male' && (title === 'mrs' || title === 'miss')) return 'mr';
  return title;
};

/** The form that fits a person's gender, for texts about somebody other than the reader. */
export const formForGender = (gender: SpokenGender | null | undefined, masculine: string, feminine: string) =>
  forReader(gendered(masculine, feminine), gender ?? null);

type Key = HonorificKey | '' | null | undefined;

/** "الدكتورة هالة", for texts about the person. */
export const referTo = (name: string, key: Key) => (key ? `${HONORIFICS[key].label} ${name}` : name);

/** "دكتورة هالة", for texts that address the person. */
export const addressAs = (name: string, key: Key) => (key ? `${HONORIFICS[key].vocative} ${name}` : name);
