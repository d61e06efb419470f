import { cleanup, render, screen, waitFor } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import { afterEach, expect, it, vi } from 'vitest';
import { windowMetrics } from '../../../../test/windowMetrics';
import { EnhancedForm } from '../../../components/forms/fieldKit/EnhancedForm';
import { Footer } from '../../../components/forms/fieldKit/FormLayer';
import { REQUIRED_ERROR } from '../../../components/forms/validators';
import { LocaleProvider } from '../../../library/locale/LocaleProvider';
import type { QuestionnaireItem } from '../questionnaire/questionnaire';
import type { ResponseValues } from '../questionnaire/questionnaireResponse';
import { readAnswers } from './askedQuestions';
import { QuestionnaireItems } from './QuestionnaireItems';

afterEach(cleanup);

const open = (item: readonly QuestionnaireItem[], initialValues: ResponseValues = {}, readOnly = false) => {
  const questionnaire = { resourceType: 'Questionnaire', status: 'active', title: 'استمارة', item } as const;
  const save = vi.fn();
  render(
    <SafeAreaProvider initialMetrics={windowMetrics}>
      <LocaleProvider locale="ar-SY">
        <EnhancedForm initialValues={initialValues} onSubmit={(values) => save(readAnswers(questionnaire, values))}>
          <QuestionnaireItems questionnaire={questionnaire} readOnly={readOnly} />
          <Footer />
        </EnhancedForm>
      </LocaleProvider>
    </SafeAreaProvider>,
  );
  const user = userEvent.setup();
  return { user, save, press: () => user.click(screen.getByTestId('form-save')) };
};

it('takes every kind of answer in the form in which it is stored', async () => {
  const options = [{ valueCoding: { code: 'pen', display: 'بنسلين' } }, { valueString: 'لاتكس' }];
  const { user, save, press } = open([
    { linkId: 'chronic', text: 'أمراض مزمنة؟', type: 'boolean', required: true },
    { linkId: 'known', text: 'حساسية معروفة؟', type: 'choice', answerOption: options },
    { linkId: 'allergy', text: 'حساسية؟', type: 'open-choice', answerOption: options },
    { linkId: 'drugs', text: 'كم دواء؟', type: 'integer' },
    { linkId: 'weight', text: 'الوزن', type: 'decimal' },
    { linkId: '1.2', text: 'ملاحظات', type: 'quantity' },
    { linkId: '7', text: 'السبب', type: 'text' },
  ]);
  await user.click(screen.getByRole('radio', { name: 'لا' }));
  await user.click(screen.getAllByRole('radio', { name: 'بنسلين' })[0] as HTMLElement);
  await user.click(screen.getByRole('radio', { name: 'أخرى' }));
  await user.type(screen.getByPlaceholderText('أدخل إجابتك'), 'أسبرين');
  await user.type(screen.getByLabelText('كم دواء؟'), '٣');
  await user.type(screen.getByLabelText('الوزن'), '٧٢٫٥');
  await user.type(screen.getByLabelText('ملاحظات'), 'لا شيء');
  await user.type(screen.getByLabelText('السبب'), 'ألم');
  await press();
  await waitFor(() => expect(save).toHaveBeenCalledOnce());
  expect(save.mock.calls[0]?.[0]).toEqual({
    chronic: false,
    known: 'pen',
    allergy: 'أسبرين',
    drugs: 3,
    weight: 72.5,
    '1.2': 'لا شيء',
    '7': 'ألم',
  });
  expect(screen.queryByText(REQUIRED_ERROR)).toBeNull();
});
