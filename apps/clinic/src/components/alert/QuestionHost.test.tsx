import { cleanup, render, screen } from '@testing-library/react';
import { afterEach, expect, it } from 'vitest';
import { showAlert } from '../../device/alert/index.web';
import { dismissQuestions } from '../../device/alert/questions';
import { QuestionHost } from './QuestionHost';

afterEach(() => {
  cleanup();
  dismissQuestions();
});

it.each([
  ['حذف الدفعة', true],
  ['مسح بيانات هذا الجهاز والخروج', true],
  ['تفعيل', false],
  ['فصل الارتباط بتقويم Google', false],
  ['الانتقال إلى حذف الحساب', false],
])('fills only the answers with red that delete: "%s"', (text, isFilled) => {
  showAlert('هل أنت متأكد؟', undefined, [
    { text: 'إلغاء', style: 'cancel' },
    { text, style: 'destructive' },
  ]);
  render(<QuestionHost />);
  const look = screen.getByRole('button', { name: text }).className;
  expect(look.split(' ').includes('bg-error-600')).toBe(isFilled);
});
