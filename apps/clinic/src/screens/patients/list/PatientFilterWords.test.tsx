/*
 * Checks that the words for a flag match its button and that numbers follow the locale.
 */
import { screen } from '@testing-library/react';
import { expect, it } from 'vitest';
import { LocaleProvider } from '#/library/locale/LocaleProvider';
import { openTestClinic } from '#test/openTestClinic';
import PatientFilterWords from './PatientFilterWords';

it('names filters as their buttons do, in the clinic’s digits', async () => {
  const clinic = await openTestClinic();
  // The "nu-arab" in the locale asks for Arabic digits, hence "٦٤" and not "64".
  await clinic.show(
    <LocaleProvider locale="ar-SY-u-nu-arab">
      <PatientFilterWords filters={{ overdue: true, ageBands: ['seniors'] }} onClear={() => {}} />
    </LocaleProvider>,
  );
  expect((await screen.findByTestId('filter-words')).textContent).toBe(
    'دفعاتهم غير مستكملة · العمر: كبار السن (فوق ٦٤)',
  );
  await clinic.close();
});
