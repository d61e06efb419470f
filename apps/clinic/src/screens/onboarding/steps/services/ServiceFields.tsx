/*
 * Shows one row of the services form, addressed by its place in the `rows` array. A preset service
 * has a checkbox with a fixed name, while one that the user added has a text box for its name and
 * a button to remove it. The price fields appear only while the row is selected. Values are read
 * from and written to the surrounding form, so these components keep no state of their own and
 * must be rendered inside it.
 */
import X from 'lucide-react-native/icons/x';
import { useForm } from 'react-final-form';
import { View } from 'react-native';
import { Checkbox } from '#/components/Checkbox';
import { AmountCurrencyUnitField } from '#/components/forms/fieldKit/AmountCurrencyField';
import { FormField } from '#/components/forms/fieldKit/FormField';
import { useFieldErrors } from '#/components/forms/fieldKit/useFieldErrors';
import { useFormValue } from '#/components/forms/fieldKit/useFormValue';
import { validateLength } from '#/components/forms/validators';
import { IconButton } from '#/components/IconButton';
import type { CurrencyOption } from '#/components/money/currencyOptions';
import { Text } from '#/components/Text';
import { TextBox } from '#/components/TextBox';
import { PRICING_UNIT_LABEL, SERVICE_PRICING_UNIT_OPTIONS } from '#/records/services/unitPricing';
import type { ServicesFormValues } from './serviceRows';

type Props = {
  /**
   * Identifies the row even when others are removed before it, unlike `index`, which then shifts.
   */
  id: string;
  /** Its place among all rows of the form. */
  index: number;
  currencyOptions: readonly CurrencyOption[];
};

/** One service: whether the clinic offers it, and if so, its price. */
export function ServiceFields({ id, index, currencyOptions }: Props) {
  const row = `rows[${index}]` as const;
  // Only an explicit `false` marks an added service; a row without the flag is treated as a
  // preset.
  const isPreset = useFormValue<boolean, boolean>(`${row}.preset`, (preset) => preset !== false);
  const isSelected = useFormValue<boolean, boolean>(`${row}.selected`, Boolean);
  // An emptied field can be undefined in the form's values, but the labels below need a string.
  const name = useFormValue<string, string>(`${row}.name`, (text) => text ?? '');
  return (
    <View>
      {isPreset ? (
        <FormField<ServicesFormValues, boolean>
          name={`${row}.selected`}
          label={name}
          isLabelHidden
          isValidatable={false}
        >
          {({ onChange, onBlur, isReadOnly }) => (
            <Checkbox
              label={name}
              isChecked={isSelected}
              isDisabled={isReadOnly}
              onChange={onChange}
              onBlur={onBlur}
              testID={`service-${id}`}
            >
              <Text className={isSelected ? 'shrink font-medium' : 'shrink'}>{name}</Text>
            </Checkbox>
          )}
        </FormField>
      ) : (
        <AddedName id={id} index={index} />
      )}
      {isSelected && (
        // The negative margin: the space kept for an error already separates this service from the next.
        <View role="group" aria-label={name} className={isPreset ? '-mb-3 ps-7' : '-mb-3'}>
          <AmountCurrencyUnitField<ServicesFormValues>
            amountName={`${row}.amount`}
            currencyName={`${row}.currency`}
            unitName={`${row}.unit`}
            unitOptions={SERVICE_PRICING_UNIT_OPTIONS}
            unitLabel={PRICING_UNIT_LABEL}
            currencyOptions={currencyOptions}
            placeholder="السعر"
            isJoined
            testID={`service-price-${id}`}
          />
        </View>
      )}
    </View>
  );
}

/** The name of a service that the user added. If it is left empty, the service is removed. */
function AddedName({ id, index }: Pick<Props, 'id' | 'index'>) {
  const form = useForm<ServicesFormValues>();
  // Also the key looked up in the field errors: the name counts as validatable only while it has
  // an entry there.
  const field = `rows[${index}].name` as const;
  // Leaving an empty name by pressing the remove button can call this twice, once on blur and once
  // on press. The row is therefore looked up by id at each call: the second time `place` is -1 and
  // nothing happens, whereas removing at `index` would take the row that has moved up into its
  // place.
  const remove = () => {
    const place = form.getState().values.rows.findIndex((row) => row.id === id);
    if (place >= 0) form.mutators.remove?.('rows', place);
  };
  return (
    <FormField<ServicesFormValues, string>
      name={field}
      label="اسم الخدمة"
      isLabelHidden
      validate={validateLength}
      isValidatable={field in useFieldErrors()}
    >
      {({ value, label, onChange, onBlur, ...bound }) => (
        <View className="flex-row items-center gap-1 py-2">
          <TextBox
            {...bound}
            aria-label={label}
            placeholder={label}
            value={value ?? ''}
            onChangeText={onChange}
            onBlur={() => {
              // The field's own blur handling comes first, while its row is still in the form.
              onBlur();
              // A name of spaces alone counts as empty and removes the row too.
              if (!value?.trim()) remove();
            }}
            autoFocus={!value}
            className="min-w-0 flex-1"
            testID={`service-name-${id}`}
          />
          <IconButton icon={X} label={`حذف ${value?.trim() || 'الخدمة'}`} onPress={remove} />
        </View>
      )}
    </FormField>
  );
}
