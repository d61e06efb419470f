/*
 * Operates the dialog as a user would, inside a test clinic, and judges it by the ids that reach
 * onImport and by the calls of onClose. The helpers find controls by their accessible names, so a
 * wrong label or count fails a test as well. Each test gets a new clinic and reset mocks, because
 * the mocks are shared by the whole module.
 */
import { screen, waitFor, within } from '@testing-library/react';
import { useState } from 'react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { openTestClinic } from '#test/openTestClinic';
import type { Duplicate, ImportedContact } from '../ImportedContact';
import ImportContactsDialog from './ImportContactsDialog';

// Vitest moves this call above the imports, so the dialog already gets the substitute list when it
// is loaded.
vi.mock('@legendapp/list/react-native', () => import('#test/legendList'));

const contact = (id: string, data: ImportedContact['data']): ImportedContact => ({ id, data });
/**
 * Two share a last name, for the search to find. هدى has a date that doesn't exist and رنا a valid
 * one. The order matters, since the tests expect it in what is imported.
 */
const contacts = [
  contact('samer', { firstName: 'سامر', lastName: 'الخطيب', tel: ['+963933111222'] }),
  contact('huda', { firstName: 'هدى', lastName: 'الخطيب', tel: ['+963944333444'], dateOfBirth: '1990-02-31' }),
  contact('rana', { firstName: 'رنا', tel: ['+963955555666'], dateOfBirth: '1990-03-05' }),
];
/**
 * Has a number but no first name, so it is passed as invalid and its card names the first name as
 * missing.
 */
const nameless = contact('nameless', { tel: ['+963966777888'] });

let clinic: Awaited<ReturnType<typeof openTestClinic>>;
/**
 * Resolves to whether the import succeeded: false keeps the choice for another try.
 */
const onImport = vi.fn<(contacts: readonly ImportedContact[]) => Promise<boolean>>();
const onClose = vi.fn();

beforeEach(async () => {
  clinic = await openTestClinic();
  // The reset also removes the once-only results of an earlier test; after it, imports succeed
  // unless a test says otherwise.
  onImport.mockReset().mockResolvedValue(true);
  onClose.mockReset();
});
afterEach(() => clinic.close());

/**
 * isOpen stays true here whatever the dialog asks for, so closing is seen only as a call of
 * onClose.
 */
const show = (defaultIsSelected: boolean) =>
  clinic.show(
    <ImportContactsDialog
      isOpen
      {...{ contacts, onImport, onClose, defaultIsSelected }}
      invalidContacts={[nameless]}
    />,
  );
const box = (name: string) => screen.getByRole('checkbox', { name: `اختيار ${name}` });
/**
 * The count is part of the name, so finding the button also proves how many are ticked.
 */
const importButton = (count: number) => screen.getByRole('button', { name: `استيراد ${count} جهة اتصال` });
/**
 * One inner list for each call, so an import that ran twice would show as two lists.
 */
const imported = () => onImport.mock.calls.map(([chosen]) => chosen.map(({ id }) => id));

it('imports what is ticked, in its order, and closes', async () => {
  const user = await show(true);
  // All three start ticked, so this click takes هدى out and leaves two.
  await user.click(box('هدى الخطيب'));
  await user.click(importButton(2));
  await waitFor(() => expect(onClose).toHaveBeenCalledOnce());
  expect(imported()).toEqual([['samer', 'rana']]);
});

it('imports nothing while nothing is ticked, and says so', async () => {
  const user = await show(false);
  // The button can be pressed with nothing ticked; the attempt brings up the message instead of an
  // import.
  await user.click(importButton(0));
  await screen.findByText('يجب اختيار جهة اتصال واحدة على الأقل');
  await user.click(box('رنا'));
  // The message goes with the first tick, without another attempt.
  expect(screen.queryByRole('alert')).toBeNull();
  await user.click(importButton(1));
  await waitFor(() => expect(imported()).toEqual([['rana']]));
});

it('ticks all that a search finds, and nobody else', async () => {
  const user = await show(false);
  await user.type(screen.getByRole('searchbox'), 'الخطيب');
  // The search has to take effect first, or the next click would tick رنا as well.
  await waitFor(() => expect(screen.queryByRole('checkbox', { name: 'اختيار رنا' })).toBeNull());
  const all = screen.getByTestId('import-contacts-all');
  await user.click(all);
  await user.clear(screen.getByRole('searchbox'));
  await waitFor(() => expect(box('رنا').ariaChecked).toBe('false'));
  // Two of three are ticked once the search is cleared, hence neither true nor false.
  expect(all.ariaChecked).toBe('mixed');
  await user.click(importButton(2));
  await waitFor(() => expect(imported()).toEqual([['samer', 'huda']]));
});

it('keeps the ticks when nothing was imported, for another try', async () => {
  // Only the first attempt fails; the second gets the default result of beforeEach.
  onImport.mockResolvedValueOnce(false);
  const user = await show(true);
  await user.click(box('رنا'));
  await user.click(importButton(2));
  await screen.findByText(/لم تُستورد أي جهة اتصال/);
  expect(box('رنا').ariaChecked).toBe('false');
  expect(onClose).not.toHaveBeenCalled();
  await user.click(importButton(2));
  await waitFor(() => expect(onClose).toHaveBeenCalledOnce());
  // The second attempt sends the same two without anybody ticking them again.
  expect(imported()).toEqual([
    ['samer', 'huda'],
    ['samer', 'huda'],
  ]);
});

/**
 * Keeps isOpen in state, so that closing really removes the dialog while its import is still
 * running.
 */
function ClosableDialog() {
  const [isOpen, setIsOpen] = useState(true);
  const close = () => setIsOpen(false);
  return (
    <ImportContactsDialog {...{ contacts, isOpen, onImport }} onClose={close} invalidContacts={[]} defaultIsSelected />
  );
}

it('continues the import when it is closed, and offers another try if that fails', async () => {
  // The promise's executor runs at once and puts its resolve function here, so the test decides
  // when the import ends.
  let end = (_isImported: boolean) => {};
  onImport.mockReturnValueOnce(new Promise((resolve) => (end = resolve)));
  const user = await clinic.show(<ClosableDialog />);
  await user.click(importButton(3));
  await user.click(screen.getByTestId('layer-close-button'));
  // The dialog must be gone before the import fails; the button for another try is then found
  // outside it.
  await waitFor(() => expect(screen.queryByTestId('import-contacts')).toBeNull());
  end(false);
  await user.click(await screen.findByRole('button', { name: 'إعادة المحاولة' }));
  const all = contacts.map(({ id }) => id);
  await waitFor(() => expect(imported()).toEqual([all, all]));
});

it('shows apart what cannot be imported, and why', async () => {
  const user = await show(true);
  await user.click(screen.getByRole('radio', { name: 'ناقصة (1)' }));
  // Limits the search to the list, so that texts elsewhere in the dialog don't count.
  const list = within(screen.getByRole('group', { name: 'جهات الاتصال' }));
  list.getByText('بدون اسم');
  list.getByText('الاسم الأول مفقود');
  expect(list.queryByRole('checkbox')).toBeNull();
  // The count still covers the three valid contacts, although the list now shows the incomplete
  // one.
  await user.click(importButton(3));
  await waitFor(() => expect(imported()).toEqual([['samer', 'huda', 'rana']]));
});

it('says who is there already, and imports them only if somebody ticks them', async () => {
  // Keyed by the contact's id. رنا has no entry and so counts as new.
  const duplicates = new Map<string, Duplicate>([
    ['samer', { kind: 'patient', name: 'سامر خطيب', isArchived: false }],
    ['huda', { kind: 'repeated' }],
  ]);
  const user = await clinic.show(
    <ImportContactsDialog
      isOpen
      {...{ contacts, duplicates, onImport, onClose }}
      invalidContacts={[]}
      defaultIsSelected
    />,
  );
  // Duplicates have a list of their own, so سامر is absent from the first one.
  expect(screen.queryByText(/سامر/)).toBeNull();
  // Unticks everything listed and ticks it again. Only رنا is listed, so the count of 1 below
  // shows that the duplicates were not swept in.
  await user.click(screen.getByTestId('import-contacts-all'));
  await user.click(screen.getByTestId('import-contacts-all'));
  // getByRole throws when nothing matches, so the bare call is a check.
  importButton(1);
  await user.click(screen.getByRole('radio', { name: 'مكرّرة (2)' }));
  const list = within(screen.getByRole('group', { name: 'جهات الاتصال' }));
  expect(list.getByText(/موجود سابقًا/).textContent).toBe('موجود سابقًا: سامر خطيب');
  list.getByText('تكرّر في القائمة نفسها');
  // Both start unticked despite defaultIsSelected.
  expect([box('سامر الخطيب').ariaChecked, box('هدى الخطيب').ariaChecked]).toEqual(['false', 'false']);
  await user.click(box('هدى الخطيب'));
  await user.click(importButton(2));
  // A duplicate ticked by hand is imported along with the new contact, in the original order.
  await waitFor(() => expect(imported()).toEqual([['huda', 'rana']]));
});

it('shows no birth date that doesn’t exist', async () => {
  await show(true);
  // One line for three contacts: سامر has no date, and 31 February is left out for هدى.
  expect(screen.getAllByText(/تاريخ الميلاد/).map(({ textContent }) => textContent)).toEqual([
    'تاريخ الميلاد: 5 آذار 1990',
  ]);
});

it('shortens the card of an enormous contact', async () => {
  // The numbers all differ, so none is merged as a duplicate: 20 are shown and 9980 counted.
  const tel = Array.from({ length: 10_000 }, (_, index) => `0933${100_000 + index}`);
  const huge = contact('huge', { firstName: 'س'.repeat(1_000_000), tel, note: 'سكري '.repeat(200_000) });
  await clinic.show(<ImportContactsDialog isOpen contacts={[huge]} invalidContacts={[]} {...{ onImport, onClose }} />);
  screen.getByText('و9980 غيرها');
  // Name and note have a million characters each and are cut to 1000; with 20 numbers of ten
  // digits that leaves ample room for the dialog's own texts.
  expect(document.body.textContent.length).toBeLessThan(5000);
});
