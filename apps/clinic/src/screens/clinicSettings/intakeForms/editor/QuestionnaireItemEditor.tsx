/*
 * Shows a template's questions as rows that can be dragged, with one of them open for editing, and
 * buttons to add a question or have some suggested. The questions live in the form and are read
 * and changed through `useEditableItems`. This component's own state is just the id of the open
 * question and the one that gets the focus next. Rows receive ids and callbacks instead of the
 * questions, and look up their content themselves.
 */
import ClipboardList from 'lucide-react-native/icons/clipboard-list';
import Plus from 'lucide-react-native/icons/plus';
import Sparkles from 'lucide-react-native/icons/sparkles';
import { useCallback, useState } from 'react';
import { View } from 'react-native';
import { AiButton, AiButtonIcon, AiButtonText } from '#/components/ai/AiButton';
import { Button, ButtonIcon, ButtonText } from '#/components/Button';
import { useDrawnCount } from '#/components/lists/useDrawnCount';
import { DraggableStack } from '#/components/moving/DraggableStack';
import { NonIdealState, stateIcon } from '#/components/NonIdealState';
import { Text } from '#/components/Text';
import { useDevFeatureFlag } from '#/library/flags/devFeatureFlags';
import type { TemplateType } from '#/records/intakeForms/templates/EditableItem';
import { mergeClasses } from '#/utils/mergeClasses';
import { QuestionRow } from './QuestionRow';
import { createItem, type ItemsName, useEditableItems } from './useEditableItems';
import { useSuggestFormFields } from './useSuggestFormFields';

type Props = { className?: string; fieldArrayName: ItemsName; formType: TemplateType };

/** Edits the questions of a template, one at a time. */
export function QuestionnaireItemEditor({ className, fieldArrayName, formType }: Props) {
  const { ids, read, append, update, remove, reorder } = useEditableItems(fieldArrayName);
  const [openId, setOpenId] = useState<string>();
  // The question that gets the focus next, after the focused element was closed or removed.
  const [reached, setReached] = useState<{ id?: string }>({});
  const { suggest, isSuggesting, canSuggest, note } = useSuggestFormFields({ formType, read, append });
  const isSuggestingOffered = useDevFeatureFlag('enable_ai_suggestions_in_intake_forms');

  const close = useCallback((id: string) => {
    setOpenId(undefined);
    // A new object even for the same id. The row gets the object itself, so closing one question
    // twice in a row gives it a changed prop both times.
    setReached({ id });
  }, []);
  const removeAndClose = useCallback(
    (id: string) => {
      // The neighbour has to be found before `remove`, as `read` returns the form's current list.
      // Removing b from c, b, d gives d. Removing the last question falls back to the one before
      // it, and removing the sole question gives undefined.
      const place = read().findIndex(({ linkId }) => linkId === id);
      const next = read()[place + 1] ?? read()[place - 1];
      remove(id);
      // Compares with the current id inside the setter, so the callback needn't depend on
      // `openId`, and deleting another row leaves the open editor alone.
      setOpenId((open) => (open === id ? undefined : open));
      setReached({ id: next?.linkId });
    },
    [read, remove],
  );
  const add = () => {
    // The id is made here, before the form knows the question, so the same id can be opened right
    // after appending.
    const item = createItem();
    append([item]);
    setOpenId(item.linkId);
  };
  // Both buttons below are disabled while a question is open, so a new one can't take its place
  // halfway through an edit.
  const isEditing = openId !== undefined;
  const drawnCount = useDrawnCount(ids.length);
  // With 30 ids and a drawn count of 10, the ids from index 10 on get placeholders. The open
  // question is exempt, so one just added at the end shows its editor without waiting its turn.
  const waiting = new Set(ids.slice(drawnCount));
  return (
    <View className={mergeClasses('gap-2', className)}>
      <Text role="heading" className="font-medium text-sm text-typography-800">
        الأسئلة
      </Text>
      {ids.length === 0 && <NonIdealState variant="compact" icon={stateIcon(ClipboardList)} title="لا أسئلة بعد" />}
      <DraggableStack
        ids={ids}
        onMove={reorder}
        renderRow={(id) =>
          waiting.has(id) && id !== openId ? (
            // A placeholder with the height of a row, so that nothing moves once the row is rendered.
            <View className="min-h-11" />
          ) : (
            <QuestionRow
              id={id}
              fieldArrayName={fieldArrayName}
              isOpen={id === openId}
              reached={id === reached.id ? reached : undefined}
              onOpen={setOpenId}
              onClose={close}
              onUpdate={update}
              onDelete={removeAndClose}
            />
          )
        }
      />
      <View className="flex-row flex-wrap items-center gap-2">
        <Button
          variant="outline"
          action="secondary"
          size="sm"
          isDisabled={isEditing}
          onPress={add}
          testID="add-question"
        >
          <ButtonIcon as={Plus} />
          <ButtonText>إضافة حقل</ButtonText>
        </Button>
        {isSuggestingOffered && (
          <AiButton
            variant="outline"
            size="sm"
            className="h-9"
            isLoading={isSuggesting}
            isDisabled={isEditing || !canSuggest}
            onPress={suggest}
            testID="suggest-questions"
          >
            <AiButtonIcon as={Sparkles} />
            <AiButtonText>اقتراح أسئلة</AiButtonText>
          </AiButton>
        )}
      </View>
      {isSuggestingOffered && <Text className="text-typography-500 text-xs">{note}</Text>}
    </View>
  );
}
