/*
 * Takes one mounted form through a cancelled picker, an unreadable file and a good one, in this
 * order, since the last attempt must work after the two that came to nothing.
 */
import { File } from 'node:buffer';
import { readFileSync } from 'node:fs';
import { fireEvent, screen, waitFor } from '@testing-library/react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { openTestClinic } from '#test/openTestClinic';
import { XlsxImportFormLayer } from './XlsxImportFormLayer';

let clinic: Awaited<ReturnType<typeof openTestClinic>>;
beforeEach(async () => {
  clinic = await openTestClinic();
});
afterEach(() => clinic.close());

it('stays ready for another file when none was chosen or one can’t be read', async () => {
  const onContactsParsed = vi.fn();
  const user = await clinic.show(<XlsxImportFormLayer isOpen onClose={vi.fn()} onContactsParsed={onContactsParsed} />);
  const openPicker = async () => {
    const button = screen.getByRole('button', { name: 'اختيار ملف من الجهاز' });
    // Both buttons are disabled while an action runs, so this waits for the attempt before to end.
    await waitFor(() => expect(button.ariaDisabled).not.toBe('true'));
    await user.click(button);
    return document.querySelector('input[type=file]') as HTMLInputElement;
  };
  fireEvent(await openPicker(), new Event('cancel'));

  // Plain text under an .xlsx name: the name alone must not get a file through.
  fireEvent.change(await openPicker(), { target: { files: [new File(['المريض,الهاتف'], 'مرضى.xlsx')] } });
  expect((await screen.findByRole('alert')).textContent).toContain('تأكّد أنّه ملف Excel صالح');

  const list = new File([readFileSync(`${import.meta.dirname}/fixtures/clinicList.xlsx`)], 'مرضى.xlsx');
  fireEvent.change(await openPicker(), { target: { files: [list] } });
  await waitFor(() => expect(onContactsParsed).toHaveBeenCalled());
  // The message of the failed attempt has to go when a new one starts.
  expect(screen.queryByRole('alert')).toBeNull();
  const [{ contacts, invalidContacts }] = onContactsParsed.mock.calls[0] ?? [];
  // Together these are the five contacts that the fixture holds.
  expect([contacts.length, invalidContacts.length]).toEqual([4, 1]);
});
