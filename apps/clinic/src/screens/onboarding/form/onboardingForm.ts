/*
 * Defines the values of the onboarding form, their defaults, the schema that checks them and the
 * hook that creates the form. Unanswered choices are empty strings, which each field's own rule
 * accepts; a final pass over all values then demands what the chosen role and path need. That pass
 * and other callers share one function for the path that counts, so a path left over from an
 * earlier answer has no effect for assistants. The hook fixes its options at the first render but
 * calls the newest completion callback.
 */
import { Constants, type Enum } from '@quorvelane/domain/enums';
import { LOCALE_CHOICES, type LocaleChoice } from '@quorvelane/domain/localeChoices';
import { SPOKEN_GENDERS, type SpokenGender } from '@quorvelane/domain/spokenGender';
import { TEXT_LIMITS } from '@quorvelane/domain/textLimits';
import { useMemo, useRef } from 'react';
import { z } from 'zod';
import { useAppForm } from '#/components/forms/appForm/useAppForm';
import type { DensityMode, FontSizeMode } from '#/library/theme/scaling';
import { DEFAULT_FONT_SIZE_MODE } from '#/library/theme/scaling';
import type { ThemeMode } from '#/library/theme/themeMode';
import type { ReaderGender } from '#/library/user/gendered';

/**
 * These two lists feed both the types and the schema's enums, so a new entry reaches both.
 */
export const ONBOARDING_ROLES = ['doctor', 'assistant'] as const;
export const ONBOARDING_PATHS = ['own', 'invited'] as const;

export type OnboardingRole = (typeof ONBOARDING_ROLES)[number];
export type OnboardingPath = (typeof ONBOARDING_PATHS)[number];

export type ClinicLocation = {
  latitude: number;
  longitude: number;
  /** In metres. */
  altitude: number | null;
  source: 'gps' | 'map';
  /** Where the point lies, as far as that could be told. */
  country: string | null;
  city: string | null;
};

/** What the first steps ask, from the first question to the clinic's preferences. Texts stay as they are typed. */
export type OnboardingValues = {
  firstName: string;
  lastName: string;
  gender: SpokenGender | '';
  title: Enum<'user_title'> | '';
  image: { uri: string; mimeType?: string } | null;
  who: OnboardingRole | '';
  /**
   * May hold a stale choice: read it through effectiveOnboardingPath wherever the path decides
   * something.
   */
  path: OnboardingPath | '';
  clinicName: string;
  clinicDescription: string;
  /** Two capital letters, or empty. */
  country: string;
  city: string;
  /** The first is the clinic's default. */
  enabledCurrencies: Enum<'Currency'>[];
  location: ClinicLocation | null;
  addressNote: string;
  themeMode: ThemeMode;
  fontSizeMode: FontSizeMode;
  densityMode: DensityMode;
  /**
   * A # and six hex digits in either case, such as #1a2B3c, or null.
   */
  primaryHexColor: string | null;
  numberingSystem: LocaleChoice<'numbering_system'>;
  /** The country by which `numberingSystem` was last preset. Only a change of country presets it again. */
  digitsSetFor?: string;
  currencyDisplayPreference: LocaleChoice<'currency_display_preference'>;
  hourCycle: LocaleChoice<'hour_cycle'>;
  toothNumberingSystem: Enum<'tooth_numbering_system'>;
};

/**
 * Not valid by themselves: with no names and no role, submitting these gives three faults.
 */
export const ONBOARDING_FORM_DEFAULTS: OnboardingValues = {
  firstName: '',
  lastName: '',
  gender: '',
  title: '',
  image: null,
  who: '',
  path: '',
  clinicName: '',
  clinicDescription: '',
  country: '',
  city: '',
  enabledCurrencies: [],
  location: null,
  addressNote: '',
  themeMode: 'system',
  fontSizeMode: DEFAULT_FONT_SIZE_MODE,
  densityMode: 'auto',
  primaryHexColor: null,
  numberingSystem: 'follow_locale',
  currencyDisplayPreference: 'standard',
  hourCycle: 'follow_device',
  toothNumberingSystem: 'iso_3950',
};

/** The path that counts: assistants can't open a clinic, whatever they chose before. */
export const effectiveOnboardingPath = ({ who, path }: Pick<OnboardingValues, 'who' | 'path'>): OnboardingPath | '' =>
  who === 'assistant' ? 'invited' : path;

/**
 * Turns the form's empty string into the null by which ReaderGender marks an unknown gender.
 */
export const readerGenderOf = ({ gender }: Pick<OnboardingValues, 'gender'>): ReaderGender => gender || null;

const { user_title, tooth_numbering_system } = Constants.public.Enums;

const TOO_LONG = 'النص أطول من اللازم';
/**
 * Trims for the test only: spaces alone count as empty, but the stored text keeps its spaces.
 */
const isFilled = (text: string) => text.trim() !== '';
/**
 * The length counts the text as typed, surrounding spaces included. Empty text gets the given
 * message and overlong text the other one.
 */
const required = (message: string, longest: number) =>
  z.string().refine(isFilled, message).max(longest, 'الاسم أطول من اللازم');

/**
 * Fields checked here hold for everyone. The clinic's name, country and city may be empty at this
 * stage, because somebody with an invitation never fills them in; the messages given to z.string
 * for country and city appear when the value is no string at all, such as null.
 */
export const onboardingFormSchema = z
  .object({
    firstName: required('الاسم الأول مطلوب', TEXT_LIMITS.personName),
    lastName: required('اسم العائلة مطلوب', TEXT_LIMITS.personName),
    gender: z.enum([...SPOKEN_GENDERS, '']),
    title: z.enum([...user_title, '']),
    image: z.object({ uri: z.string(), mimeType: z.string().optional() }).nullable(),
    who: z.enum([...ONBOARDING_ROLES, '']),
    path: z.enum([...ONBOARDING_PATHS, '']),
    clinicName: z.string().max(TEXT_LIMITS.clinicName, 'الاسم أطول من اللازم'),
    clinicDescription: z.string().max(TEXT_LIMITS.clinicDescription, TOO_LONG),
    country: z.string('الدولة مطلوبة').max(2),
    city: z.string('المدينة مطلوبة').max(TEXT_LIMITS.city, 'الاسم أطول من اللازم'),
    enabledCurrencies: z.array(z.custom<Enum<'Currency'>>()),
    location: z
      .object({
        latitude: z.number(),
        longitude: z.number(),
        altitude: z.number().nullable(),
        source: z.enum(['gps', 'map']),
        country: z.string().nullable(),
        city: z.string().nullable(),
      })
      .nullable(),
    addressNote: z.string().max(TEXT_LIMITS.addressNote, 'العنوان أطول من اللازم'),
    themeMode: z.enum(['light', 'dark', 'system']),
    fontSizeMode: z.enum(['xs', 'sm', 'md', 'lg', 'xl']),
    densityMode: z.enum(['auto', 'compact', 'comfortable']),
    primaryHexColor: z
      .string()
      .regex(/^#[\da-f]{6}$/i, 'لون غير صالح')
      .nullable(),
    numberingSystem: z.enum(LOCALE_CHOICES.numbering_system),
    digitsSetFor: z.string().optional(),
    currencyDisplayPreference: z.enum(LOCALE_CHOICES.currency_display_preference),
    hourCycle: z.enum(LOCALE_CHOICES.hour_cycle),
    toothNumberingSystem: z.enum(tooth_numbering_system),
  })
  .superRefine((values, context) => {
    // Puts the fault on the named field's path, so that it belongs to that field and not to the
    // form as a whole. Any falsy value counts as not given.
    const demand = (name: keyof OnboardingValues, isGiven: unknown, message: string) => {
      if (!isGiven) context.addIssue({ code: 'custom', path: [name], message });
    };
    demand('who', values.who, 'يلزم اختيار ما ينطبق عليك');
    // Assistants are not asked for a path, since theirs is fixed. While the role itself is empty,
    // that is the only choice demanded.
    if (values.who === 'doctor') demand('path', values.path, 'يلزم اختيار طريقة البدء');
    // Everything below concerns opening a clinic. A doctor with an invitation leaves here, so even
    // a city of two spaces passes.
    if (effectiveOnboardingPath(values) !== 'own') return;
    demand('clinicName', isFilled(values.clinicName), 'اسم العيادة مطلوب');
    demand('country', values.country, 'الدولة مطلوبة');
    demand('city', isFilled(values.city), 'المدينة مطلوبة');
  });

/**
 * Runs on submit, so these rules raise no faults while somebody is still typing.
 */
const VALIDATORS = { onSubmit: onboardingFormSchema };

type Options = {
  onComplete?: (values: OnboardingValues) => unknown;
  /** What is known already; read once. */
  initialValues?: Partial<OnboardingValues>;
};

/** The one form of all first steps: what was typed stays while people go back and forth. */
export const useOnboardingForm = ({ onComplete, initialValues }: Options = {}) => {
  // Keeps the values of the first render; passing others later changes nothing.
  const known = useRef(initialValues);
  // The options below are built once and would otherwise hold on to the first callback. Renewing
  // this ref at each render lets submit reach the current one.
  const latest = useRef(onComplete);
  latest.current = onComplete;
  return useAppForm(
    useMemo(
      () => ({
        defaultValues: { ...ONBOARDING_FORM_DEFAULTS, ...known.current },
        validators: VALIDATORS,
        // Waits for the callback, so submission ends only when its work has, and a rejection
        // reaches the form. The callback's result is dropped.
        onSubmit: async ({ value }: { value: OnboardingValues }) => void (await latest.current?.(value)),
      }),
      [],
    ),
  );
};

export type OnboardingForm = ReturnType<typeof useOnboardingForm>;
