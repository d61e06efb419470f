/*
 * Connects the shared suggestion logic of `useSuggestions` to a template's form: `ask` sends the
 * form's name and present questions to the server, and `add` turns the answer into items and
 * appends them. Suggesting needs both a connection and a name.
 */
import { useForm } from 'react-final-form';
import { useFormValue } from '#/components/forms/fieldKit/useFormValue';
import { trpc } from '#/library/api/trpc';
import { useLocale } from '#/library/locale/LocaleProvider';
import { useOrganization } from '#/library/user/organizationContext';
import type { EditableItem, TemplateFormValues, TemplateType } from '#/records/intakeForms/templates/EditableItem';
import { useSuggestions } from '#/screens/clinicSettings/useSuggestions';
import { createItem } from './useEditableItems';

type Options = {
  formType: TemplateType;
  read: () => readonly EditableItem[];
  append: (items: readonly EditableItem[]) => void;
};

/** Requests questions that such a form usually has from the server, and adds them. */
export const useSuggestFormFields = ({ formType, read, append }: Options) => {
  const { organizationId } = useOrganization();
  const { locale } = useLocale();
  const form = useForm<TemplateFormValues>();
  // A name of spaces counts as none.
  const isNamed = useFormValue<string, boolean>('name', (name) => Boolean(name?.trim()));
  const { note, isOnline, ...suggestions } = useSuggestions({
    things: 'أسئلة',
    // Reads the name and questions when the request is made, not when the hook rendered, so the
    // latest typing is included.
    ask: () =>
      trpc.ai.suggestFormFields.mutate({
        organizationId,
        templateName: form.getState().values.name,
        formType,
        existingFields: read().map(({ text, type }) => ({ text, type })),
        locale,
      }),
    add: (fields) =>
      append(
        fields.map(({ text, type, required = false, answerOption = [] }) =>
          createItem({ text, type, required, options: answerOption.map(({ valueCoding }) => ({ ...valueCoding })) }),
        ),
      ),
  });
  // Offline, the note from `useSuggestions` goes before the hint to enter a name, since a name
  // alone wouldn't help then.
  return {
    ...suggestions,
    canSuggest: isOnline && isNamed,
    note: isOnline && !isNamed ? 'اكتب اسم النموذج أولًا لاقتراح أسئلة له.' : note,
  };
};
