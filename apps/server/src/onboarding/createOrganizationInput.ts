/*
 * Checks and trims what is sent to open a clinic, before `openClinic` turns it into rows. The type
 * at the end is inferred from the schema, so the two can't drift apart.
 */
import { Constants } from '@quorvelane/domain/enums';
import { LOCALE_CHOICES } from '@quorvelane/domain/localeChoices';
import { TEXT_LIMITS } from '@quorvelane/domain/textLimits';
import { z } from 'zod';

/**
 * The enums as arrays that exist at runtime. The length of `Currency` also caps the list of
 * currencies; repeated ones pass here, and `openClinic` drops them.
 */
const { Currency, country_code, tooth_numbering_system } = Constants.public.Enums;

/**
 * Trims before it measures, so blanks around a text don't count. A name of three blanks becomes ''
 * and fails `min(1)`, while an optional text may end up empty, which `openClinic` stores as null.
 */
const text = (longest: number) => z.string().trim().max(longest);

/** What people say of their new clinic. */
export const createOrganizationInput = z.object({
  name: text(TEXT_LIMITS.clinicName).min(1),
  description: text(TEXT_LIMITS.clinicDescription).optional(),
  country: z.enum(country_code).optional(),
  city: text(TEXT_LIMITS.city).optional(),
  /** The device's time zone, which may be that of another country. */
  timezone: text(100).optional(),
  /** The first is the clinic's default. */
  enabledCurrencies: z.array(z.enum(Currency)).max(Currency.length).optional(),
  location: z
    .object({
      latitude: z.number().min(-90).max(90),
      longitude: z.number().min(-180).max(180),
      /** In metres. */
      altitude: z.number().min(-1000).max(10_000).nullish(),
      source: z.enum(['gps', 'map']),
    })
    .optional(),
  addressLine: text(TEXT_LIMITS.addressNote).optional(),
  preferences: z.object({
    primaryHexColor: z
      .string()
      .regex(/^#[0-9a-f]{6}$/i)
      .nullable(),
    numberingSystem: z.enum(LOCALE_CHOICES.numbering_system),
    currencyDisplayPreference: z.enum(LOCALE_CHOICES.currency_display_preference),
    hourCycle: z.enum(LOCALE_CHOICES.hour_cycle),
    toothNumberingSystem: z.enum(tooth_numbering_system),
  }),
});

export type CreateOrganizationInput = z.infer<typeof createOrganizationInput>;
