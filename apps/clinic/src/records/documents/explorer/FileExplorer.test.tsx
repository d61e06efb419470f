/*
 * Mounts the explorer in a test clinic, works it by mouse, touch and keyboard, and reads the
 * outcome from labels, pressed states, focus and mocked handlers. `open` puts documents into
 * `shown$` before it mounts `Tab`, which reads them from there, so that a test can change `shown$`
 * later and act as a deletion elsewhere. The upload engine is a stub that lists `transfers` and
 * never reports a change, so a test fills `transfers` before it calls `open`. Preferences are
 * shared state too: tests set them before mounting, and `afterEach` resets them.
 */
import { observable } from '@legendapp/state';
import { useValue } from '@legendapp/state/react';
import { act, fireEvent, screen, waitFor, within } from '@testing-library/react';
import type { ComponentProps } from 'react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { system$ } from '#/library/data/system';
import { makeTransfer } from '#/library/files/fixtures/makeTransfer';
import { getOrCreateSessionId } from '#/library/files/getOrCreateSessionId';
import { startHotkeys } from '#/library/hotkeys/hotkeyManager';
import { isMouseDrivenUi$ } from '#/library/theme/scaling';
import { type UserContextValue, UserProvider } from '#/library/user/userContext';
import { openTestClinic } from '#test/openTestClinic';
import type { ExplorerDocument } from '../ExplorerDocument';
import { FileExplorer } from './FileExplorer';
import { explorerPreferences$ } from './order/explorerPreferences';

// Vitest hoists this call above the imports, so the explorer gets the test list although its own
// import stands earlier.
vi.mock('#/components/lists/PageList', () => import('#test/pageList'));

let clinic: Awaited<ReturnType<typeof openTestClinic>>;
/**
 * Unset until a `beforeEach` has got past opening the clinic, hence the `?.` in `afterEach`.
 */
let stopHotkeys: (() => void) | undefined;
const engine = {
  watch: () => () => {},
  // Reads the variable when it is called, so a test can assign a new array, and the declaration
  // may stand further down.
  listTransfers: async () => transfers,
  pauseUpload: vi.fn(),
  resumeUpload: vi.fn(),
  retryUpload: vi.fn(),
};
let transfers: ReturnType<typeof makeTransfer>[] = [];

beforeEach(async () => {
  clinic = await openTestClinic();
  // `peek` gives the raw object, so this changes the system without telling its observers. It has
  // to happen before a test mounts the explorer.
  Object.assign(system$.peek() as object, { ensureDocuments: async () => engine });
  stopHotkeys = startHotkeys();
  transfers = [];
});
afterEach(async () => {
  stopHotkeys?.();
  // Replaces the whole value, so that a `groupBy` set by one test doesn't reach the next one
  // either.
  explorerPreferences$.set({ viewMode: {}, cellSize: {} });
  await clinic.close();
});

/**
 * With its place here as `index`, each is a day older than the one before it. The explorer
 * therefore shows them in this order, which the ranges and arrow keys below count on.
 */
const NAMES = ['panorama', 'molar', 'letter', 'smile'];
/** A document; those with a lower `index` are newer, and come first. */
const made = (name: string, index: number, more?: Partial<ExplorerDocument>) =>
  ({
    id: name,
    name: `${name}.jpg`,
    mime_type: 'image/jpeg',
    file_id: `file of ${name}`,
    upload_status: 'succeeded',
    created_at: new Date(Date.UTC(2026, 0, 20 - index)).toISOString(),
    treatment_tooth_ids: [],
    ...more,
  }) as unknown as ExplorerDocument;

/**
 * Made anew for each `open`, so that the calls are counted from zero in every test.
 */
const handlers = () => ({
  onOpen: vi.fn(),
  onShare: vi.fn(async () => {}),
  onDownload: vi.fn(async () => {}),
  onKeepOffline: vi.fn(async () => {}),
  onRename: vi.fn(async () => {}),
  onDelete: vi.fn(async () => {}),
});

const shown$ = observable<ExplorerDocument[]>([]);
/**
 * The user is the one whose session id a test below asks for. With another `userId`, that test's
 * upload would count as another device's.
 */
const Tab = (props: Omit<ComponentProps<typeof FileExplorer>, 'documents' | 'placeKey' | 'isOfTreatment'>) => (
  <UserProvider value={{ userId: 'lina' } as UserContextValue}>
    <FileExplorer documents={useValue(shown$)} placeKey="test" isOfTreatment={false} {...props} />
  </UserProvider>
);

/**
 * Handlers in `props` replace the mocks, but the mocks are what is returned: one that was replaced
 * is never called.
 */
const open = async (documents: ExplorerDocument[], props?: Partial<ComponentProps<typeof FileExplorer>>) => {
  const given = handlers();
  shown$.set(documents);
  const user = await clinic.show(<Tab {...given} {...props} />);
  return { ...given, user };
};

/**
 * The label is the name without its extension: 'molar' for 'molar.jpg'.
 */
const cell = (name: string) => screen.getByLabelText(name);
/**
 * The labels come in the order of the page, not in the order in which they were selected.
 */
const chosen = () =>
  screen.queryAllByRole('button', { pressed: true }).map((button) => button.getAttribute('aria-label'));
/**
 * Gives an empty list if there was no call, so that the comparison fails with a readable
 * difference instead of a type error.
 */
const idsOf = (call: unknown[] | undefined) => ((call?.[0] ?? []) as ExplorerDocument[]).map(({ id }) => id);

it('opens a document by a click, and selects by clicks with Ctrl or Shift', async () => {
  const { user, onOpen } = await open(NAMES.map((name, index) => made(name, index)));
  // Nothing is selected yet, so a plain click opens.
  await user.click(cell('molar'));
  expect(onOpen.mock.lastCall?.[0]).toMatchObject({ id: 'molar' });

  await user.keyboard('{Control>}');
  await user.click(cell('panorama'));
  await user.keyboard('{/Control}');
  // Ctrl is up again, but one document is already selected, so a plain click adds to the selection
  // instead of opening.
  await user.click(cell('smile'));
  expect(chosen()).toEqual(['panorama', 'smile']);
  expect(screen.getByTestId('documents-count').textContent).toBe('2 من 4 محدد');

  await user.keyboard('{Shift>}');
  // The range runs from the document toggled last, 'smile', back to 'molar'. It replaces the
  // selection, so 'panorama' drops out.
  await user.click(cell('molar'));
  await user.keyboard('{/Shift}');
  expect(chosen()).toEqual(['molar', 'letter', 'smile']);

  await user.keyboard('{Escape}');
  expect(chosen()).toEqual([]);
  // Only the very first click opened something; none of the selecting clicks did.
  expect(onOpen).toHaveBeenCalledOnce();
});

it('starts selecting by a long press on a touch screen', async () => {
  isMouseDrivenUi$.set(false);
  const { user, onOpen } = await open(NAMES.map((name, index) => made(name, index)));
  // Only after `open`, whose waiting needs the real clock.
  vi.useFakeTimers();
  const finger = { identifier: 1, target: cell('molar'), pageX: 0, pageY: 0 };
  fireEvent.touchStart(cell('molar'), { touches: [finger], changedTouches: [finger] });
  // Lets the press last long enough to count as a long one before the finger is lifted.
  await act(() => vi.advanceTimersByTimeAsync(1000));
  fireEvent.touchEnd(cell('molar'), { touches: [], changedTouches: [finger] });
  // Needed before the next click, since user-event waits on timers between its steps and would
  // hang on a stopped clock.
  vi.useRealTimers();
  // A plain tap now selects, because the long press has started the selection mode.
  await user.click(cell('letter'));
  expect(chosen()).toEqual(['molar', 'letter']);
  expect(onOpen).not.toHaveBeenCalled();
});

it('is worked by the keyboard alone, from right to left', async () => {
  // Set for every width, so that the test doesn't depend on the measured one. A list has one
  // column, so an arrow down moves by one document.
  explorerPreferences$.viewMode.set({ sm: 'list', md: 'list', lg: 'list', xl: 'list' });
  const { user, onOpen, onDelete, onRename } = await open(NAMES.map((name, index) => made(name, index)));
  // The first key reaches 'panorama' and the second 'molar'. The last two cancel each other out,
  // so the focus ends on 'molar'.
  await user.keyboard('{ArrowDown}{ArrowDown}{ArrowLeft}{ArrowRight}');
  expect(document.activeElement).toBe(cell('molar'));
  await user.keyboard('{Enter}');
  expect(onOpen.mock.lastCall?.[0]).toMatchObject({ id: 'molar' });

  await user.keyboard('{Shift>}{F10}{/Shift}');
  await user.click(await screen.findByRole('menuitem', { name: 'إعادة تسمية' }));
  // In the text field, these keys edit the name.
  await user.keyboard('{ArrowRight}{Backspace}{Delete}');
  expect(screen.queryByText(/نهائياً/)).toBeNull();
  await user.clear(screen.getByRole('textbox'));
  await user.keyboard('tooth 36{Enter}');
  // Only 'tooth 36' was typed; the extension of 'molar.jpg' is kept.
  expect(onRename.mock.calls).toEqual([[expect.objectContaining({ id: 'molar' }), 'tooth 36.jpg']]);

  // The focus makes 'molar' the start of the range that Shift and the arrow then extend to
  // 'letter'.
  cell('molar').focus();
  await user.keyboard('{Shift>}{ArrowDown}{/Shift}');
  expect(document.activeElement).toBe(cell('letter'));
  // Enter opens the focused document even while two are selected, whereas a click would toggle it.
  await user.keyboard('{Enter}');
  expect(onOpen.mock.lastCall?.[0]).toMatchObject({ id: 'letter' });
  await user.keyboard('{Delete}');
  expect(screen.getByText(/ستُحذف الملفات المحددة \(2\)/)).toBeTruthy();
  // The explorer ignores keys while the dialog is open.
  await user.keyboard('{ArrowDown}');
  await user.click(screen.getByRole('button', { name: 'حذف' }));
  expect(idsOf(onDelete.mock.lastCall)).toEqual(['molar', 'letter']);
});

it('keeps the keyboard’s focus when documents are deselected, deleted or shown in another layout', async () => {
  explorerPreferences$.viewMode.set({ sm: 'list', md: 'list', lg: 'list', xl: 'list' });
  const documents = NAMES.map((name, index) => made(name, index));
  // Acts as the live query does after a deletion: the documents leave the list a moment after the
  // call, while the explorer still waits for it.
  const onDelete = async (gone: readonly ExplorerDocument[]) => {
    await Promise.resolve();
    act(() => shown$.set((left) => left.filter((document) => !gone.includes(document))));
  };
  const { user } = await open(documents, { onDelete });
  cell('panorama').focus();
  // Shift and the arrow select 'panorama' and 'molar' and leave the focus on 'molar'. Escape
  // clears the selection but not the focus, so Delete asks about 'molar' alone.
  await user.keyboard('{Shift>}{ArrowDown}{/Shift}{Escape}{Delete}');
  expect(screen.getByText(/سيُحذف الملف نهائياً/)).toBeTruthy();
  await user.click(screen.getByRole('button', { name: 'حذف' }));
  // 'letter' came right after the deleted 'molar'.
  await waitFor(() => expect(document.activeElement).toBe(cell('letter')));
  await user.keyboard('{ArrowDown}');
  expect(document.activeElement).toBe(cell('smile'));

  // The document has a new cell in the grid.
  act(() => explorerPreferences$.viewMode.set({ sm: 'grid', md: 'grid', lg: 'grid', xl: 'grid' }));
  expect(document.activeElement).toBe(cell('smile'));
});

it('selects all documents but those of collapsed groups', async () => {
  explorerPreferences$.groupBy.set('type');
  const { user } = await open([
    made('panorama', 0),
    made('letter', 1, { name: 'letter.pdf', mime_type: 'application/pdf' }),
  ]);
  // Collapses the group of images, which holds 'panorama'.
  await user.click(screen.getByTestId('document-group-image'));
  await user.keyboard('{Control>}a{/Control}');
  // The total still counts the document that is hidden in the collapsed group.
  expect(screen.getByTestId('documents-count').textContent).toBe('1 من 2 محدد');
  expect(chosen()).toEqual(['letter']);
});

it('deselects the documents of a group that is collapsed, so that they are not deleted with the others', async () => {
  explorerPreferences$.groupBy.set('type');
  const { user, onDelete } = await open([
    made('panorama', 0),
    made('letter', 1, { name: 'letter.pdf', mime_type: 'application/pdf' }),
  ]);
  await user.keyboard('{Control>}a{/Control}');
  expect(chosen()).toEqual(['panorama', 'letter']);
  // Collapsed after the selection was made, unlike in the test above: 'panorama' has to leave the
  // selection that it is already in.
  await user.click(screen.getByTestId('document-group-image'));
  await user.keyboard('{Delete}');
  await user.click(await screen.findByRole('button', { name: 'حذف' }));
  // Arrays have to match in length here, so this also proves that 'panorama' wasn't passed along.
  expect(onDelete.mock.lastCall).toMatchObject([[{ id: 'letter' }]]);
});

it('deletes nothing if the user may not delete one of the documents', async () => {
  const canWrite = ({ id }: ExplorerDocument) => id !== 'letter';
  const { user, onDelete } = await open(
    NAMES.map((name, index) => made(name, index)),
    { canWrite },
  );
  await user.keyboard('{Control>}a{/Control}{Delete}');
  // `getByRole` throws if it finds several buttons, so the dialog offers no choice: it can only be
  // dismissed.
  await user.click(within(await screen.findByRole('dialog')).getByRole('button'));
  // Clears the selection, so that the next Delete is about the focused 'letter' alone.
  await user.keyboard('{Escape}');
  cell('letter').focus();
  await user.keyboard('{Delete}');
  expect(screen.getByText(/لا يمكنك حذف هذا الملف/)).toBeTruthy();
  await user.click(screen.getByRole('button', { name: 'حسناً' }));
  expect(onDelete).not.toHaveBeenCalled();
});

it('does not say of a document which was just added here that it waits for another device', async () => {
  // Both documents are queued, and only this one carries the session id of the user in `Tab`.
  const mine = { upload_status: 'queued', upload_initiated_by_session_id: await getOrCreateSessionId('lina') } as const;
  await open([made('scan', 0, mine), made('letter', 1, { upload_status: 'queued' })]);
  await waitFor(() => expect(screen.getAllByText('بانتظار رفع الملف من جهاز آخر')).toHaveLength(1));
  expect(within(screen.getByTestId('explorer-item-scan')).queryByText(/جهاز آخر/)).toBeNull();
});

it('offers only actions that are possible and allowed', async () => {
  // The upload is running, but `transfers` has no entry for it, so it must be another device's.
  const { user, onDelete } = await open([made('scan', 0, { upload_status: 'processing' })], { canWrite: () => false });
  expect(screen.getByText('يجري رفع الملف من جهاز آخر')).toBeTruthy();
  expect(screen.queryByTestId('upload-badge')).toBeNull();
  await user.pointer({ target: cell('scan'), keys: '[MouseRight]' });
  expect((await screen.findAllByRole('menuitem')).map((entry) => entry.textContent)).toEqual([
    'فتح',
    'تحديد',
    'إبقاء الملف متاحاً دون إنترنت',
  ]);
  await user.keyboard('{Escape}');
  cell('scan').focus();
  // No document here may be deleted, so the key does nothing at all. In the test with one
  // protected document, it opened a dialog that refuses.
  await user.keyboard('{Delete}');
  expect(onDelete).not.toHaveBeenCalled();
  expect(screen.queryByRole('dialog')).toBeNull();
});

it('offers to download a selection of which one document is still on another device', async () => {
  const { user, onDownload } = await open([made('scan', 0, { upload_status: 'processing' }), made('letter', 1)]);
  await user.keyboard('{Control>}a{/Control}');
  // The menu of a selected document acts on the whole selection.
  await user.pointer({ target: cell('letter'), keys: '[MouseRight]' });
  await user.click(await screen.findByRole('menuitem', { name: 'تنزيل' }));
  // The handler takes one document at a time, so two selected documents make two calls, the one
  // still on another device included.
  await waitFor(() => expect(onDownload).toHaveBeenCalledTimes(2));
});

it('retries an upload of this device that has failed', async () => {
  // The transfer belongs to the document by its file id, 'file of scan', which is also what the
  // engine is given for the retry.
  transfers = [makeTransfer({ fileId: 'file of scan', kind: 'upload', status: 'failed' })];
  const { user } = await open([made('scan', 0, { upload_status: 'failed' })]);
  await user.click(await screen.findByRole('button', { name: 'إعادة المحاولة' }));
  await waitFor(() => expect(engine.retryUpload.mock.calls).toEqual([['file of scan']]));
});

it.each(['grid', 'list'] as const)(
  'marks in a %s the documents that are being downloaded, and those that are kept offline',
  async (mode) => {
    explorerPreferences$.viewMode.set({ sm: mode, md: mode, lg: mode, xl: mode });
    transfers = [
      makeTransfer({ fileId: 'file of panorama', status: 'processing', progress: 0.4 }),
      makeTransfer({ fileId: 'file of molar', status: 'succeeded', pinned: true }),
      // Wanted, but not here.
      makeTransfer({ fileId: 'file of smile', status: 'failed', pinned: true }),
    ];
    await open(NAMES.map((name, index) => made(name, index)));
    // Finds the marks by role and label, and names the cell around each. Comparing the whole list
    // also proves that no other cell has the mark.
    const shown = async (name: string, role: string) => {
      const marks = await screen.findAllByRole(role, { name });
      return marks.map((mark) => mark.closest('[data-testid^="explorer-item-"]')?.getAttribute('data-testid'));
    };
    expect(await shown('تقدّم التنزيل', 'progressbar')).toEqual(['explorer-item-panorama']);
    // 'smile' is pinned as well, but its transfer failed, so it gets no mark.
    expect(await shown('متاح دون إنترنت', 'img')).toEqual(['explorer-item-molar']);
  },
);

it('deselects documents that are deleted elsewhere, and closes their menu', async () => {
  const documents = NAMES.map((name, index) => made(name, index));
  const { user } = await open(documents);
  await user.keyboard('{Control>}a{/Control}');
  // Opens the menu at 'smile', which the next change removes, while all four are selected.
  await user.pointer({ target: cell('smile'), keys: '[MouseRight]' });
  expect(await screen.findByRole('menuitem', { name: 'حذف' })).toBeTruthy();
  // 'letter' and 'smile' go. The menu was opened for 'smile', so it has no document left and
  // closes, although two others are still selected.
  act(() => shown$.set(documents.slice(0, 2)));
  expect(chosen()).toEqual(['panorama', 'molar']);
  await waitFor(() => expect(screen.queryByRole('menuitem')).toBeNull());
  act(() => shown$.set([]));
  // With no document left, the selection is empty, and its bar goes too.
  expect(screen.queryByTestId('end-selection')).toBeNull();
});
