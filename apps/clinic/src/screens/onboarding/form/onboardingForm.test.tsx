/*
 * Checks the form's schema and the path that counts, by laying a few values over the defaults and
 * comparing the messages. The cases rely on conditional demands being reported together with
 * faults of single fields.
 */
import { expect, it } from 'vitest';
import {
  effectiveOnboardingPath,
  ONBOARDING_FORM_DEFAULTS,
  type OnboardingValues,
  onboardingFormSchema,
} from './onboardingForm';

/**
 * Maps each faulty field to its message; were a field to have two faults, the later one would win.
 */
const faultsOf = (values: Partial<OnboardingValues>) => {
  const { error } = onboardingFormSchema.safeParse({ ...ONBOARDING_FORM_DEFAULTS, ...values });
  return Object.fromEntries((error?.issues ?? []).map(({ path, message }) => [path.join('.'), message]));
};

const named = { firstName: 'ليلى', lastName: 'حداد' };
/**
 * A complete owner, valid as it stands, so that each case below can spoil one field and expect
 * just that fault.
 */
const owner = { ...named, who: 'doctor', path: 'own', clinicName: 'عيادة النور', country: 'SY', city: 'دمشق' } as const;

it('asks for what each way of starting needs, and no more', () => {
  const name = { firstName: 'الاسم الأول مطلوب', lastName: 'اسم العائلة مطلوب' };
  expect(faultsOf({})).toEqual({ ...name, who: 'يلزم اختيار ما ينطبق عليك' });
  expect(faultsOf({ who: 'doctor' })).toEqual({ ...name, path: 'يلزم اختيار طريقة البدء' });
  const clinic = { clinicName: 'اسم العيادة مطلوب', country: 'الدولة مطلوبة', city: 'المدينة مطلوبة' };
  expect(faultsOf({ who: 'doctor', path: 'own' })).toEqual({ ...name, ...clinic });
  // The path own is ignored for an assistant, so no clinic details are demanded.
  expect(faultsOf({ ...named, who: 'assistant', path: 'own' })).toEqual({});
  expect(faultsOf({ ...named, who: 'doctor', path: 'invited', city: '  ' })).toEqual({});
  expect(faultsOf(owner)).toEqual({});
});

// The address note is tested on both sides of its limit: 300 characters pass, 301 fail.
it.each<[Partial<OnboardingValues>, string | undefined]>([
  [{ firstName: '   ' }, 'الاسم الأول مطلوب'],
  [{ firstName: 'ن'.repeat(10_000) }, 'الاسم أطول من اللازم'],
  [{ clinicName: 'ن'.repeat(10_000) }, 'الاسم أطول من اللازم'],
  [{ city: '  ' }, 'المدينة مطلوبة'],
  [{ addressNote: 'ن'.repeat(300) }, undefined],
  [{ addressNote: 'ن'.repeat(301) }, 'العنوان أطول من اللازم'],
  [{ primaryHexColor: '#1a2B3c' }, undefined],
  [{ primaryHexColor: '#1a2B3' }, 'لون غير صالح'],
  [{ primaryHexColor: '1a2B3c' }, 'لون غير صالح'],
])('validates an owner’s values: %#', (values, message) => {
  // Comparing the whole list also catches additional messages, not just a missing one.
  expect(Object.values(faultsOf({ ...owner, ...values }))).toEqual(message ? [message] : []);
});

it('never lets an assistant open a clinic', () => {
  expect(effectiveOnboardingPath({ who: 'assistant', path: 'own' })).toBe('invited');
  expect(effectiveOnboardingPath({ who: 'doctor', path: 'own' })).toBe('own');
});
