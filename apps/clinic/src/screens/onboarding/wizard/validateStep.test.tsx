/*
 * Tests validateStep against a real form with the real schema; only the server's check of the
 * place is mocked. Each test builds its own wizard with make, tries to leave a step, and looks at
 * the answer and at the errors on the fields.
 */
import { FormApi } from '@tanstack/react-form';
import { expect, it, vi } from 'vitest';
import { ONBOARDING_FORM_DEFAULTS, type OnboardingForm, onboardingFormSchema } from '../form/onboardingForm';
import { validateStep } from './validateStep';

/**
 * Enough for the clinic step to pass. The names stay at their defaults, which makes the basics
 * step fail.
 */
const CLINIC = { who: 'doctor', path: 'own', clinicName: 'عيادة النور', country: 'SY', city: 'دمشق' } as const;
type Values = typeof ONBOARDING_FORM_DEFAULTS;

const make = (values: Partial<Values>) => {
  const form = new FormApi({
    defaultValues: { ...ONBOARDING_FORM_DEFAULTS, ...CLINIC, ...values } as Values,
    validators: { onSubmit: onboardingFormSchema },
  }) as unknown as OnboardingForm;
  // An empty object means that the server has no objection, so a place is accepted unless a test
  // says otherwise.
  const checkPlace = vi.fn().mockResolvedValue({});
  const onPlaceCheckFailed = vi.fn();
  const errorsOf = (name: 'city' | 'location' | 'firstName') => form.getFieldMeta(name)?.errors ?? [];
  return {
    form,
    checkPlace,
    onPlaceCheckFailed,
    errorsOf,
    leave: (step: 'clinic' | 'basics' | 'invite' | 'start') =>
      validateStep(step, { form, checkPlace, onPlaceCheckFailed }),
  };
};

it('validates only the fields of the step, and shows their errors', async () => {
  const wizard = make({});
  expect(await wizard.leave('start')).toBe(true);
  // The invitation step has no fields to validate, so it passes even though the names are still
  // missing.
  expect(await wizard.leave('invite')).toBe(true);
  expect(await wizard.leave('basics')).toBe(false);
  expect(wizard.errorsOf('firstName')).toHaveLength(1);
  // Both flags are set although nobody has touched the field.
  expect(wizard.form.getFieldMeta('firstName')).toMatchObject({ isTouched: true, isBlurred: true });
  expect(wizard.checkPlace).not.toHaveBeenCalled();
});

it('leaves no error on a field that is filled in before its step is shown', async () => {
  const wizard = make({});
  expect(await wizard.leave('start')).toBe(true);
  // Validating a step runs the schema over the whole form, so the missing name was found too; its
  // error must be gone before this field is filled in.
  wizard.form.setFieldValue('firstName', 'هدى');
  expect(wizard.errorsOf('firstName')).toEqual([]);
});

it('has the server check the place only once all fields are filled in', async () => {
  const wizard = make({ city: '' });
  expect(await wizard.leave('clinic')).toBe(false);
  expect(wizard.checkPlace).not.toHaveBeenCalled();
  expect(wizard.errorsOf('city')).toHaveLength(1);
});

it('stays on the step until the server has accepted the place, also if it can’t be asked', async () => {
  // The spaces show that the city is trimmed before it is sent, while the form keeps them.
  const wizard = make({ city: ' دمشق ' });
  wizard.checkPlace.mockResolvedValueOnce({ location: 'بعيد' });
  expect(await wizard.leave('clinic')).toBe(false);
  expect(wizard.checkPlace).toHaveBeenCalledWith({ country: 'SY', city: 'دمشق', location: null });
  expect(wizard.errorsOf('location')).toEqual(['بعيد']);

  const failure = new Error('offline');
  wizard.checkPlace.mockRejectedValueOnce(failure);
  expect(await wizard.leave('clinic')).toBe(false);
  expect(wizard.onPlaceCheckFailed).toHaveBeenCalledWith(failure);
  // A check without an answer says nothing about the place, so the earlier objection remains.
  expect(wizard.errorsOf('location')).toEqual(['بعيد']);

  // The mock is back at its default. The old server error doesn't block this new check, and the
  // accepted place clears it.
  expect(await wizard.leave('clinic')).toBe(true);
  expect(wizard.errorsOf('location')).toEqual([]);
});
