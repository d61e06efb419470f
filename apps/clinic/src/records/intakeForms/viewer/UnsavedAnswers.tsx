import TriangleAlert from 'lucide-react-native/icons/triangle-alert';
import { useEffect, useState } from 'react';
import { useForm } from 'react-final-form';
import { View } from 'react-native';
import { changeValues } from '#/components/forms/fieldKit/changeValues';
import { EnhancedForm } from '#/components/forms/fieldKit/EnhancedForm';
import { NoticeBox } from '#/components/NoticeBox';
import type { Questionnaire } from '../questionnaire/questionnaire';
import type { ResponseValues } from '../questionnaire/questionnaireResponse';
import { QuestionnaireRenderer } from './QuestionnaireRenderer';
import { unsavedQuestions } from './unsavedQuestions';

type Props = { questionnaire: Questionnaire; stored: ResponseValues; reason: string };

const saveNothing = () => undefined;

/**
 * Mounted in a form as soon as that can't be saved any more. The form then shows what is stored, and the answers that
 * were typed until then are listed here, lest they get lost: one may be an allergy.
 */
export function UnsavedAnswers({ questionnaire, stored, reason }: Props) {
  const form = useForm<ResponseValues>();
  // Read during the first render: right after it, the stored values replace those in the form.
  const [{ typed, items }] = useState(() => {
    const { values, initialValues = {} } = form.getState();
    return { typed: values, items: unsavedQuestions(questionnaire, { typed: values, opened: initialValues, stored }) };
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: once, as above
  useEffect(() => {
    const names = Object.keys({ ...typed, ...stored });
    changeValues(form, Object.fromEntries(names.map((name) => [name, stored[name]])));
  }, []);
  if (items.length === 0) return null;
  return (
    <View className="mb-4 gap-3 rounded-md border border-outline-200 px-3 pt-3" testID="unsaved-answers">
      <NoticeBox role="alert" tone="warning" icon={TriangleAlert}>
        {reason}
      </NoticeBox>
      <EnhancedForm initialValues={typed} onSubmit={saveNothing}>
        <QuestionnaireRenderer questionnaire={{ ...questionnaire, item: items }} readOnly />
      </EnhancedForm>
    </View>
  );
}
