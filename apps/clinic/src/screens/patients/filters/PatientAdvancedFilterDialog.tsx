/*
 * A small form for a range of ages, with a tick box for patients without a date of birth. The
 * current range fills the fields, submitting reports the new one through `onAgeRangeChange`, and
 * clearing reports null. The tick box also appears when the current range already includes such
 * patients, so that the choice can be seen and undone even after the clinic has none left.
 */
import SlidersHorizontal from 'lucide-react-native/icons/sliders-horizontal';
import { View } from 'react-native';
import { Footer as FormFooter, FormLayer } from '#/components/forms/fieldKit/FormLayer';
import { CheckboxField, NumberInputField } from '#/components/forms/fieldKit/valueFields';
import { required } from '#/components/forms/validators';
import { IconButton } from '#/components/IconButton';
import type { ResponsiveLayerProps } from '#/components/layers/ResponsiveLayer';
import { type OpenState, useOpenState } from '#/components/layers/useOpenState';
import type { AgeRange } from '#/records/patients/list/patientFilters';

/**
 * The upper limit of both fields; the lower one is 0.
 */
const OLDEST = 130;

type Props = OpenState & {
  /**
   * Its values replace the nulls that the form starts with. When it is undefined the spread adds
   * nothing, so both fields start empty, and the button for clearing isn't offered.
   */
  ageRange?: AgeRange;
  /** Called with null when the range is cleared. */
  onAgeRangeChange: (ageRange: AgeRange | null) => void;
  /** Whether the clinic has patients without a date of birth: else nobody is offered to include them. */
  hasUnsetDobPatients?: boolean;
  trigger?: ResponsiveLayerProps['trigger'];
};

/** Asks for the ages between which patients are listed. */
export function PatientAdvancedFilterDialog({
  ageRange,
  onAgeRangeChange,
  hasUnsetDobPatients = true,
  trigger,
  ...openState
}: Props) {
  const { isOpen, open, close } = useOpenState(openState);
  return (
    <FormLayer
      title="تصفية حسب العمر"
      size="xs"
      trigger={trigger}
      isOpen={isOpen}
      onOpen={open}
      onClose={close}
      testID="age-range"
      wrapperProps={{
        initialValues: { min: null, max: null, ...ageRange },
        // Empty fields are left to `required`, so the comparison needs both numbers. From 40 to 30
        // puts the error on the second field; from 30 to 30 passes, since a range may cover a
        // single age.
        validate: ({ min, max }) => (min !== null && max !== null && min > max ? { max: 'أصغر من بداية المجال' } : {}),
        // Fractions are cut off, so 30.7 becomes 30. An unticked box leaves `includeUnsetDob` out
        // altogether instead of storing false, so a range without it has just `min` and `max`.
        onSubmit: ({ min, max, includeUnsetDob }) =>
          onAgeRangeChange({
            min: Math.floor(min),
            max: Math.floor(max),
            ...(includeUnsetDob && { includeUnsetDob: true }),
          }),
      }}
      footer={
        <FormFooter
          onClose={close}
          onClear={
            ageRange &&
            (() => {
              // The form isn't submitted here, so the dialog has to be closed by hand.
              onAgeRangeChange(null);
              close();
            })
          }
        />
      }
    >
      <View className="gap-4 py-2">
        <View className="flex-row gap-3">
          <View className="flex-1">
            <NumberInputField<AgeRange>
              name="min"
              label="من عمر"
              min={0}
              max={OLDEST}
              validate={required}
              testID="age-min"
            />
          </View>
          <View className="flex-1">
            <NumberInputField<AgeRange>
              name="max"
              label="إلى عمر"
              min={0}
              max={OLDEST}
              validate={required}
              testID="age-max"
            />
          </View>
        </View>
        {(hasUnsetDobPatients || ageRange?.includeUnsetDob) && (
          <CheckboxField<AgeRange> name="includeUnsetDob" label="مع من لا تاريخ ميلاد لهم" testID="age-include-unset" />
        )}
      </View>
    </FormLayer>
  );
}

/** `PatientAdvancedFilterDialog` with the button that opens it. */
export const PatientAdvancedFilterMobileTrigger = (props: Omit<Props, 'trigger'>) => (
  <PatientAdvancedFilterDialog
    {...props}
    trigger={(trigger) => (
      <IconButton
        {...trigger}
        icon={SlidersHorizontal}
        label="تصفية حسب العمر"
        className={props.ageRange && 'bg-primary-100'}
      />
    )}
  />
);
