import { hasPlaceErrors, PLACE_FIELDS, type PlaceErrors } from '@quorvelane/domain/places/validateClinicPlace';
import type { OnboardingStepId } from '../form/chapters';
import type { OnboardingForm, OnboardingValues } from '../form/onboardingForm';

type FieldName = keyof OnboardingValues;

/** The fields that must be valid before a step is left. */
const STEP_FIELDS: Partial<Record<OnboardingStepId, readonly FieldName[]>> = {
  start: ['who', 'path'],
  basics: ['firstName', 'lastName', 'gender', 'title', 'image'],
  look: ['themeMode', 'fontSizeMode', 'densityMode', 'primaryHexColor'],
  clinic: ['clinicName', 'clinicDescription', 'country', 'city', 'location', 'addressNote'],
  prefs: ['enabledCurrencies', 'numberingSystem', 'currencyDisplayPreference', 'hourCycle', 'toothNumberingSystem'],
};

type PlaceCheckInput = {
  country: string | null;
  city: string | null;
  location: { latitude: number; longitude: number } | null;
};

type Form = Pick<OnboardingForm, 'state' | 'validateAllFields' | 'validate' | 'getFieldMeta' | 'setFieldMeta'>;

type Options = {
  form: Form;
  /** Asks the server whether a clinic can be opened at this place. */
  checkPlace: (place: PlaceCheckInput) => Promise<PlaceErrors>;
  onPlaceCheckFailed: (error: unknown) => void;
};

const placeOf = ({ country, city, location }: OnboardingValues): PlaceCheckInput => ({
  country: country || null,
  city: city.trim() || null,
  location: location && { latitude: location.latitude, longitude: location.longitude },
});

/** Whether the wizard may leave a step. Errors are shown at their fields. */
export const validateStep = async (
  step: OnboardingStepId,
  { form, checkPlace, onPlaceCheckFailed }: Options,
): Promise<boolean> => {
  const fields = STEP_FIELDS[step] ?? [];
  if (fields.length === 0) return true;
  const show = (name: FieldName, errors: object = {}) =>
    form.setFieldMeta(name, (meta) => ({
      ...meta,
      isTouched: true,
      isBlurred: true,
      errorMap: { ...meta?.errorMap, ...errors },
    }));

  await form.validateAllFields('submit');
  await form.validate('submit');
  // Fields of later steps lose their errors: these would still show if a field is filled in before its step.
  for (const name of Object.keys(form.state.fieldMeta) as FieldName[]) {
    if (fields.includes(name)) continue;
    form.setFieldMeta(name, (meta) => ({ ...meta, errorMap: { ...meta.errorMap, onSubmit: undefined } }));
  }
  // Earlier errors of the server don't count: it checks the place again below.
  const isWrong = (name: FieldName) => {
    const meta = form.getFieldMeta(name);
    return (meta?.errors.length ?? 0) > (meta?.errorMap.onServer ? 1 : 0);
  };
  if (fields.some(isWrong)) {
    for (const name of fields) show(name);
    return false;
  }
  if (step !== 'clinic') return true;

  let wrong: PlaceErrors;
  try {
    wrong = await checkPlace(placeOf(form.state.values));
  } catch (error) {
    onPlaceCheckFailed(error);
    return false;
  }
  for (const name of PLACE_FIELDS) show(name, { onServer: wrong[name] });
  return !hasPlaceErrors(wrong);
};
