import { ComboBox, MultiComboBox } from '../../pickers/ComboBox';
import type { ComboboxItem } from '../../pickers/comboboxItem';
import { MultiSelect, Select } from '../../pickers/Select';
import { itemOfKey, itemsOfKeys, keysOf } from '../keyedItems';
import { type BoundField, type FieldProps, FormField } from './FormField';
import { splitFieldProps } from './textFields';

type Own = 'selectedKey' | 'selectedKeys' | 'onSelectionChange' | 'label';
type Props<Values, Component> = FieldProps<Values> &
  (Component extends (props: infer Given) => unknown ? Omit<Given, Own> : never);

// A form holds keys, a picker items. Choosing counts as leaving the field: its error shows at once.
const one = (
  items: Parameters<typeof itemOfKey>[0],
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
  items: Parameters<typeof itemOfKey>[0],
  { value, onChange, onBlur, isReadOnly, ...bound }: BoundField<(string | null)[]>,
) => ({
  items,
  selectedKeys: itemsOfKeys(items, value),
  onSelectionChange: (chosen: Parameters<typeof keysOf>[0]) => {
    onChange(keysOf(chosen));
    onBlur();
  },
  label: bound.label,
  isInvalid: bound.isInvalid,
  disabled: isReadOnly,
});

/** One item of a list. */
export function SelectField<Values>(props: Props<Values, typeof Select>) {
  const { field, rest } = splitFieldProps(props);
  return (
    <FormField<Values, string> {...field}>{(bound) => <Select {...rest} {...one(rest.items, bound)} />}</FormField>
  );
}

export type ComboBoxFieldProps<Values> = Props<Values, typeof ComboBox> & {
  /** Called when another item was chosen, after the form has its key, with all that the list knows of it. */
  onChoose?: (item: ComboboxItem | null) => void;
};

/** One item of a list that the screen searches. */
export function ComboBoxField<Values>({ onChoose, ...props }: ComboBoxFieldProps<Values>) {
  const { field, rest } = splitFieldProps(props);
  return (
    <FormField<Values, string> {...field}>
      {(bound) => {
        const { onSelectionChange, ...choice } = one(rest.items, bound);
        const choose = (item: ComboboxItem | null) => {
          onSelectionChange(item);
          if (item?.key !== bound.value) onChoose?.(item);
        };
        return <ComboBox {...rest} {...choice} onSelectionChange={choose} />;
      }}
    </FormField>
  );
}
export const ResponsiveComboboxField = ComboBoxField;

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
