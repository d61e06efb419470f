/*
 * Puts a single field into a real form and hands back two steps for a test: searching in the
 * field's list, and pressing save to get the values that the form submitted. Both steps work with
 * the one form shown here and share its mock.
 */
import { screen, waitFor } from '@testing-library/react';
import type { ReactNode } from 'react';
import { expect, vi } from 'vitest';
import { EnhancedForm } from '#/components/forms/fieldKit/EnhancedForm';
import { Footer } from '#/components/forms/fieldKit/FormLayer';
import type { openTestClinic } from './openTestClinic';

type Clinic = Awaited<ReturnType<typeof openTestClinic>>;

/** Shows a field that has `testID` in a form, to search in its list and to save what was chosen. */
export const openPickerField = async (clinic: Clinic, testID: string, field: ReactNode, initialValues: object) => {
  const save = vi.fn();
  const user = await clinic.show(
    <EnhancedForm initialValues={initialValues} onSubmit={(values) => save(values)}>
      {field}
      <Footer onClose={() => {}} />
    </EnhancedForm>,
  );
  return {
    find: async (typed: string) => {
      // The field is pressed only while its search is closed, so `find` can be called again for
      // another text.
      if (!screen.queryByTestId(`${testID}-search`)) await user.click(screen.getByTestId(testID));
      const search = await screen.findByTestId(`${testID}-search`);
      await user.clear(search);
      await user.type(search, typed);
    },
    saved: async () => {
      await user.click(screen.getByTestId('form-save'));
      // Calls are counted from the start and never cleared, so `saved` suits one save per form.
      await waitFor(() => expect(save).toHaveBeenCalledOnce());
      return save.mock.calls[0]?.[0];
    },
  };
};
