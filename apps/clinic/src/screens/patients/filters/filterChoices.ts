/*
 * Holds the choices that the menu and the pills have in common: their keys, labels and icons, and
 * the props that both controls take. Fixed choices are constants; those that depend on the user's
 * rights or on the locale come from hooks. The keys are built with the prefixes from `filterKeys`,
 * which has to read them back into filters.
 */
import CircleDollarSign from 'lucide-react-native/icons/circle-dollar-sign';
import CircleQuestionMark from 'lucide-react-native/icons/circle-question-mark';
import ClipboardCheck from 'lucide-react-native/icons/clipboard-check';
import Mars from 'lucide-react-native/icons/mars';
import PiggyBank from 'lucide-react-native/icons/piggy-bank';
import Venus from 'lucide-react-native/icons/venus';
import VenusAndMars from 'lucide-react-native/icons/venus-and-mars';
import type { IconComponent } from '#/components/Icon';
import { useLocale } from '#/library/locale/LocaleProvider';
import { withLocalDigits } from '#/library/locale/withLocalDigits';
import {
  AGE_PRESET_KEYS,
  PATIENT_GENDERS,
  type PatientFilters,
  type PatientGender,
} from '#/records/patients/list/patientFilters';
import { usePatientListRights } from '#/records/patients/list/usePatientListRights';
import { nameGender } from '#/records/patients/nameGender';
import type { Doctor } from '#/records/team/useDoctors';
import { AGE_PREFIX, ANY_GENDER, type FLAG_KEYS, GENDER_PREFIX } from './filterKeys';
import { nameAgeBand } from './nameAgeBand';

export type PatientFilterControlsProps = {
  selectedFilters: PatientFilters;
  /**
   * Takes a function rather than new filters, so that a change is applied to the latest ones and a
   * quick second press doesn't undo the first.
   */
  setSelectedFilters: (update: (current: PatientFilters) => PatientFilters) => void;
  doctors: readonly Doctor[];
  openAgeRange: () => void;
};

export type FilterChoice = { key: string; label: string; icon?: IconComponent };

/**
 * The type ties each key to `FLAG_KEYS`, which lets `useFlagChoices` look it up in
 * `usableFilters`.
 */
export const FLAG_CHOICES: readonly (FilterChoice & { key: (typeof FLAG_KEYS)[number] })[] = [
  { key: 'overdue', label: 'دفعاتهم غير مستكملة', icon: CircleDollarSign },
  { key: 'hasBalance', label: 'لديهم رصيد', icon: PiggyBank },
  { key: 'treatmentCompleted', label: 'معالجاتهم منتهية', icon: ClipboardCheck },
];

export const useFlagChoices = (): readonly FilterChoice[] => {
  const { usableFilters } = usePatientListRights();
  // A flag that the user can't filter by is left out, not shown as disabled, so the result may be
  // empty.
  return FLAG_CHOICES.filter(({ key }) => usableFilters[key]);
};

export const PERIOD_CHOICES: readonly FilterChoice[] = [
  { key: 'today', label: 'اليوم' },
  { key: 'thisWeek', label: 'هذا الأسبوع' },
  { key: 'nextWeek', label: 'الأسبوع القادم' },
];

/**
 * As a full `Record`, this stops compiling when a gender is added without an icon.
 */
const genderIcons: Readonly<Record<PatientGender, IconComponent>> = { m: Mars, f: Venus, unset: CircleQuestionMark };

/**
 * The first entry stands for no filter. The others get keys such as `gender.f`, made from the
 * prefix and the value `f`.
 */
export const GENDER_CHOICES: readonly FilterChoice[] = [
  { key: ANY_GENDER, label: 'دون تصفية الجنس', icon: VenusAndMars },
  ...PATIENT_GENDERS.map((gender) => ({
    key: GENDER_PREFIX + gender,
    label: nameGender(gender),
    icon: genderIcons[gender],
  })),
];

export const CUSTOM_AGE_LABEL = 'عمر محدّد…';

/** The ages in the digits that the clinic reads. */
export const useAgeBandChoices = (): readonly FilterChoice[] => {
  // Just the label is put into local digits. The key, such as `age.teens`, is the same in every
  // locale, so a selection can still be matched after the locale changes.
  const { numberFormatter } = useLocale();
  return AGE_PRESET_KEYS.map((band) => ({
    key: AGE_PREFIX + band,
    label: withLocalDigits(nameAgeBand(band), numberFormatter),
  }));
};
