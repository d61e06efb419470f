import { FieldLabel } from '#/components/Field';
import { ComboBox, MultiComboBox } from '#/components/pickers/ComboBox';
import type { ComboboxItem } from '#/components/pickers/comboboxItem';
import { MultiSelect, Select } from '#/components/pickers/Select';
import { itemOfKey, itemsOfKeys, keysOf } from '../keyedItems';
import { type BoundField, type FieldProps, FormField } from './FormField';
import { splitFieldProps } from './textFields';

/** The label of these fields, unless they get another `labelComponent`. */
export const ComboboxFieldLabel = FieldLabel;

type Own = 'selectedKey' | 'selectedKeys' | 'onSelectionChange' | 'label';
type Props<Values, Component> = FieldProps<Values> &
  (Component extends (props: infer Given) => unknown ? Omit<Given, Own> : never);

// The form's values are keys, the pickers' are items. Choosing also blurs the field, so that its error shows at once.
const one = (
  items: readonly ComboboxItem[],
  { value, onChange, onBlur, isReadOnly, ...bound }: BoundField<string>,
) => ({
  items,
  selectedKey: itemOfKey(items, value),
  onSelectionChange: (item: { key: string | null } | null) => {
    onChange(item?.key ?? null);
    onBlur();
  },
  label: bound.label,
  isInvalid: bound.isInvalid,
  disabled: isReadOnly,
});
const several = (
  items: readonly ComboboxItem[],
  { value, onChange, onBlur, isReadOnly, ...bound }: BoundField<(string | null)[]>,
) => ({
  items,
  selectedKeys: itemsOfKeys(items, value),
  onSelectionChange: (chosen: readonly ComboboxItem[]) => {
    onChange(keysOf(chosen));
    onBlur();
  },
  label: bound.label,
  isInvalid: bound.isInvalid,
  disabled: isReadOnly,
});

type Choosing = {
  /** Called when another item was chosen, after the form has its key, with all that the list knows of it. */
  onChoose?: (item: ComboboxItem | null) => void;
};

const oneChoosing = (items: readonly ComboboxItem[], bound: BoundField<string>, { onChoose }: Choosing) => {
  const { onSelectionChange, ...choice } = one(items, bound);
  return {
    ...choice,
    onSelectionChange: (item: ComboboxItem | null) => {
      onSelectionChange(item);
      if (item?.key !== bound.value) onChoose?.(item);
    },
  };
};

/** One item of a list. */
export function SelectField<Values>({ onChoose, ...props }: Props<Values, typeof Select> & Choosing) {
  const { field, rest } = splitFieldProps(props);
  return (
    <FormField<Values, string> {...field}>
      {(bound) => <Select {...rest} {...oneChoosing(rest.items, bound, { onChoose })} />}
    </FormField>
  );
}

export type ComboBoxFieldProps<Values> = Props<Values, typeof ComboBox> & Choosing;

/** One item of a list that the screen searches. */
export function ResponsiveComboboxField<Values>({ onChoose, ...props }: ComboBoxFieldProps<Values>) {
  const { field, rest } = splitFieldProps(props);
  return (
    <FormField<Values, string> {...field}>
      {(bound) => <ComboBox {...rest} {...oneChoosing(rest.items, bound, { onChoose })} />}
    </FormField>
  );
}

/** The same, always with the usual label. */
export const ComboBoxField = <Values,>(props: Omit<ComboBoxFieldProps<Values>, 'labelComponent'>) => (
  <ResponsiveComboboxField<Values> {...props} labelComponent={ComboboxFieldLabel} />
);

export function MultiSelectField<Values>(props: Props<Values, typeof MultiSelect>) {
  const { field, rest } = splitFieldProps(props);
  return (
    <FormField<Values, (string | null)[]> {...field}>
      {(bound) => <MultiSelect {...rest} {...several(rest.items, bound)} />}
    </FormField>
  );
}

export type MultiComboBoxFieldProps<Values> = Props<Values, typeof MultiComboBox>;

export function MultiComboBoxField<Values>(props: MultiComboBoxFieldProps<Values>) {
  const { field, rest } = splitFieldProps(props);
  return (
    <FormField<Values, (string | null)[]> {...field}>
      {(bound) => <MultiComboBox {...rest} {...several(rest.items, bound)} />}
    </FormField>
  );
}
export const ResponsiveMultiComboboxField = MultiComboBoxField;
