import { useMemo } from 'react';
import { useForm } from 'react-final-form';
import { useFormValue } from '#/components/forms/fieldKit/useFormValue';
import { useKeptField } from '#/components/forms/fieldKit/useKeptField';
import type { EditableItem, TemplateFormValues } from '#/records/intakeForms/templates/EditableItem';
import { createId } from '#/utils/createId';
import { isSameContent } from '#/utils/isSameContent';

type Items = readonly EditableItem[];
/** The form field that holds the questions. */
export type ItemsName = 'items';

/** Replaces one field of a question. */
export type OnUpdate = <Field extends 'text' | 'required' | 'options'>(
  linkId: string,
  field: Field,
  value: EditableItem[Field],
) => void;

export const createItem = (item: Partial<EditableItem> = {}): EditableItem => ({
  linkId: `q-${createId()}`,
  text: '',
  type: 'string',
  required: false,
  options: [],
  ...item,
});

/** The ids of a form's questions, and functions to change them. Typing in a question doesn't rerender the caller. */
export const useEditableItems = (name: ItemsName) => {
  // Registers the field, so that the form knows whether questions were changed.
  useKeptField<TemplateFormValues, Items>(name, { subscription: {}, isEqual: isSameContent });
  const form = useForm<TemplateFormValues>();
  const idList = useFormValue<Items, string>(name, (items) => JSON.stringify(items?.map(({ linkId }) => linkId) ?? []));
  const ids = useMemo<string[]>(() => JSON.parse(idList), [idList]);
  const changes = useMemo(() => {
    const read = (): Items => form.getState().values[name] ?? [];
    const write = (items: Items) => form.change(name, items);
    const update: OnUpdate = (linkId, field, value) =>
      write(read().map((item) => (item.linkId === linkId ? { ...item, [field]: value } : item)));
    return {
      read,
      update,
      append: (items: Items) => write([...read(), ...items]),
      remove: (linkId: string) => write(read().filter((item) => item.linkId !== linkId)),
      reorder: (_: string, order: readonly string[]) =>
        write(order.flatMap((id) => read().find(({ linkId }) => linkId === id) ?? [])),
    };
  }, [form, name]);
  return { ids, ...changes };
};

/** One question. Changes of others don't render the caller again. */
export const useEditableItem = (name: ItemsName, id: string) =>
  useFormValue<Items, EditableItem | undefined>(name, (items) => items?.find(({ linkId }) => linkId === id));

/** The question's index in the list, which is part of its fields' names. */
export const useItemPlace = (name: ItemsName, id: string) =>
  useFormValue<Items, number>(name, (items) => items?.findIndex(({ linkId }) => linkId === id) ?? -1);
