/*
 * Edits the steps of a service as one array in the `steps` field of the surrounding form. Adding,
 * removing, reordering and changing a step each pass a new array to `onChange`, so the form owns
 * the steps, while the component remembers only which one is open. Without steps it shows an
 * explanation with the same actions that otherwise stand below the list. Suggestions are offered
 * only while their feature flag is on.
 */
import ListOrdered from 'lucide-react-native/icons/list-ordered';
import Plus from 'lucide-react-native/icons/plus';
import Sparkles from 'lucide-react-native/icons/sparkles';
import { useState } from 'react';
import { useField } from 'react-final-form';
import { View } from 'react-native';
import { AiButton, AiButtonIcon, AiButtonText } from '#/components/ai/AiButton';
import { Button, ButtonIcon, ButtonText } from '#/components/Button';
import { DraggableStack } from '#/components/moving/DraggableStack';
import { NonIdealState, stateIcon } from '#/components/NonIdealState';
import { Text } from '#/components/Text';
import { useDevFeatureFlag } from '#/library/flags/devFeatureFlags';
import type { TreatmentStep } from '#/records/services/steps/treatmentStep';
import { createId } from '#/utils/createId';
import { isSameContent } from '#/utils/isSameContent';
import { StepRow } from './StepRow';
import { useSuggestSteps } from './useSuggestSteps';

const ADD = 'إضافة خطوة';
const DEFAULT_MINUTES = 30;
/**
 * Lets the empty state draw its second action with the parts of the AI button instead of its usual
 * ones.
 */
const aiButton = { Button: AiButton, ButtonText: AiButtonText, ButtonIcon: AiButtonIcon };

type Props = { serviceName: string; categoryName: string | null | undefined };

export function FormContent({ serviceName, categoryName }: Props) {
  // Compared by content, because each change creates a new array. Steps that end up as they were
  // at the start therefore don't count as a change of the form.
  const {
    input: { value: steps, onChange },
  } = useField<TreatmentStep[]>('steps', { isEqual: isSameContent });
  // A single id, so at most one step is open at a time.
  const [editedId, setEditedId] = useState<string>();
  const canSuggest = useDevFeatureFlag('enable_ai_suggestions_in_treatment_steps');
  const { suggest, isSuggesting, isOnline, note } = useSuggestSteps({ serviceName, categoryName });

  // Appends the step and opens it right away, since it starts without a name. The id is created
  // here, so that the step can be found before it has been saved.
  const add = () => {
    const id = createId();
    const step = { id, name: '', description: null, default_duration_minutes: DEFAULT_MINUTES };
    onChange([...steps, { ...step, sort_order: steps.length }]);
    setEditedId(id);
  };
  // Clears `editedId` whichever step was removed, so no step is open afterwards.
  const remove = (id: string) => {
    onChange(steps.filter((step) => step.id !== id));
    setEditedId(undefined);
  };
  // Numbers the steps anew by their place: the order c, a, b gives c 0, a 1 and b 2. An id without
  // a matching step becomes an empty array, which `flatMap` drops, so no gap arises in the
  // numbers.
  const reorder = (_: string, order: readonly string[]) => {
    const moved = order.flatMap((id) => steps.find((step) => step.id === id) ?? []);
    onChange(moved.map((step, sort_order) => ({ ...step, sort_order })));
  };
  // Replaces the step with the same id and leaves it in its place.
  const change = (changed: TreatmentStep) => onChange(steps.map((step) => (step.id === changed.id ? changed : step)));

  // Comes after all hooks, because React needs the same hooks at each render, also when the first
  // step is added or the last one removed.
  if (steps.length === 0) {
    return (
      <NonIdealState
        className="py-4"
        icon={stateIcon(ListOrdered)}
        title="لا يوجد خطوات"
        subtitle="لمزيد من التنظيم والسهولة، يمكنك تقسيم المعالجات إلى خطوات يمثل كلّ منها موعدًا منفصلًا وتحديد مدّة افتراضيّة لكلّ خطوة"
        action={{ label: ADD, icon: Plus, onPress: add, testID: 'add-step' }}
        secondaryAction={
          canSuggest
            ? {
                label: 'اقتراح خطوات تلقائياً',
                icon: Sparkles,
                as: aiButton,
                variant: 'solid',
                isDisabled: !isOnline,
                isLoading: isSuggesting,
                onPress: suggest,
                testID: 'suggest-steps',
              }
            : undefined
        }
        secondaryNote={canSuggest ? note : undefined}
      />
    );
  }
  // Looks for the id among the steps instead of only checking that one is set, so that the id of a
  // step that is gone doesn't keep the buttons below disabled.
  const isEditing = steps.some(({ id }) => id === editedId);
  // The cast relies on `DraggableStack` asking only for rows whose ids it was given, all of which
  // come from `steps`. Adding and suggesting are disabled while a step is open, so it has to be
  // closed first; suggesting also needs a connection.
  return (
    <View className="gap-2">
      <DraggableStack
        ids={steps.map(({ id }) => id)}
        onMove={reorder}
        renderRow={(id) => (
          <StepRow
            step={steps.find((step) => step.id === id) as TreatmentStep}
            isOpen={id === editedId}
            onOpen={() => setEditedId(id)}
            onClose={() => setEditedId(undefined)}
            onChange={change}
            onDelete={() => remove(id)}
          />
        )}
      />
      <View className="flex-row flex-wrap items-center gap-x-5">
        {canSuggest && (
          <AiButton
            variant="link"
            size="sm"
            isLoading={isSuggesting}
            isDisabled={isEditing || !isOnline}
            onPress={suggest}
            testID="suggest-steps"
          >
            <AiButtonIcon as={Sparkles} />
            <AiButtonText>اقتراح خطوات</AiButtonText>
          </AiButton>
        )}
        <Button variant="link" size="sm" isDisabled={isEditing} onPress={add} className="px-0" testID="add-step">
          <ButtonIcon as={Plus} />
          <ButtonText>{ADD}</ButtonText>
        </Button>
      </View>
      {canSuggest && <Text className="text-typography-500 text-xs">{note}</Text>}
    </View>
  );
}
