/*
 * Plays through signing out by pressing, reading the question from `questions$` and calling a
 * button's handler directly. The fake system `ofRana` decides what each count finds, and the
 * mocked `signOutAndPurge` shows whether and how the sign-out ended. As the hook counts again
 * after each agreement, a test must let `sendPendingChanges` answer for every round. The promise
 * of a press stays open while a question waits, so tests await it only after answering.
 */
import { renderHook } from '@testing-library/react';
import type { PropsWithChildren } from 'react';
import { beforeEach, expect, it, vi } from 'vitest';
import { questions$ } from '#/device/alert/questions';
import type { FilesOnlyHere } from '#/library/files/findFilesOnlyHere';
import { saveRefusedDocuments } from '#/library/files/sharing/saveRefusedDocuments';
import { LocaleProvider } from '#/library/locale/LocaleProvider';
import { signOutAndPurge } from '#/library/signOut/signOutAndPurge';
import { answerForInput } from '#/library/unsavedInput';
import { useAskAndSignOut } from './useAskAndSignOut';

/**
 * Hoisted, because `vi.mock` factories run before the imports and need these objects. `useSystem`
 * gives `ofRana`, while `system$` gives `current.system`, so that a test can change the one
 * without the other.
 */
const { ofRana, current } = vi.hoisted(() => {
  const system = {
    sendPendingChanges: vi.fn<() => Promise<number>>(),
    findFilesOnlyHere: vi.fn<() => Promise<FilesOnlyHere>>(),
    files: {},
    hasServerAll: vi.fn<() => Promise<boolean>>(),
    resumeAll: vi.fn<(kind: string) => Promise<void>>(),
    giveUpUploads: vi.fn<() => Promise<void>>(),
    ensureDocuments: async () => ({ resumeAll: system.resumeAll, giveUpUploads: system.giveUpUploads }),
  };
  return { ofRana: system, current: { system: system as object } };
});
vi.mock('#/library/data/liveQueries', () => ({ useSystem: () => ofRana }));
vi.mock('#/library/data/system', () => ({ system$: { peek: () => current.system } }));
vi.mock('#/library/files/sharing/saveRefusedDocuments', () => ({ saveRefusedDocuments: vi.fn() }));
// Only the last step is replaced; `useSignOutAndPurge` itself runs, so the arguments it passes on
// can be checked.
vi.mock('#/library/signOut/signOutAndPurge', () => ({ signOutAndPurge: vi.fn() }));
vi.mock('#/library/user/useReaderGender', () => ({ useReaderGender: () => 'female' }));

beforeEach(() => {
  // Clears the calls but not the set results, so the defaults below are set again for each test.
  vi.clearAllMocks();
  current.system = ofRana;
  ofRana.findFilesOnlyHere.mockResolvedValue({ unsent: 0, refused: [] });
  ofRana.hasServerAll.mockResolvedValue(true);
});

const wrapper = ({ children }: PropsWithChildren) => <LocaleProvider locale="ar-SY">{children}</LocaleProvider>;
/**
 * Renders the hook anew for each press, and returns the promise without waiting for it.
 */
const press = () => renderHook(() => useAskAndSignOut(), { wrapper }).result.current();

/** Confirms the next question, and returns its text. */
const agree = async () => {
  await vi.waitFor(() => expect(questions$.peek()).toHaveLength(1));
  const [question] = questions$.peek();
  // Emptied before the answer, or the next `agree` would take the old question for a new one.
  questions$.set([]);
  // Takes the first button that doesn't cancel. That is the one for leaving only if no file was
  // refused; otherwise the saving button comes before it.
  question?.buttons.find(({ style }) => style !== 'cancel')?.onPress?.();
  return question?.message;
};

it('asks again when more would be lost than the question said', async () => {
  // Agreeing to lose 0 doesn't cover 2, so a second question comes. Agreeing to 2 covers the 1
  // counted last, so there is no third.
  for (const count of [0, 2, 1]) ofRana.sendPendingChanges.mockResolvedValueOnce(count);
  const left = press();
  expect(await agree()).toContain('تبقى محفوظة على الخادم');
  expect(await agree()).toContain('تغييران');
  await left;
  expect(signOutAndPurge).toHaveBeenCalledOnce();
});

it('wipes nothing while the server may lack some of it, also if it was asked just before', async () => {
  ofRana.sendPendingChanges.mockResolvedValue(0);
  // The first count allows wiping, the one after the answer doesn't, so the second question is
  // about keeping the data.
  ofRana.hasServerAll.mockResolvedValueOnce(true).mockResolvedValueOnce(false);
  const left = press();
  expect(await agree()).toContain('تبقى محفوظة على الخادم');
  expect(await agree()).toContain('لن يُمسح منه شيء');
  await left;
  expect(signOutAndPurge).toHaveBeenCalledExactlyOnceWith(expect.objectContaining({ purge: undefined }));
});

it('names unsent files, and resumes paused uploads if the user prefers to wait', async () => {
  ofRana.sendPendingChanges.mockResolvedValue(1);
  ofRana.findFilesOnlyHere.mockResolvedValue({ unsent: 2, refused: [] });
  const left = press();
  await vi.waitFor(() => expect(questions$.peek()).toHaveLength(1));
  const [question] = questions$.peek();
  questions$.set([]);
  // One change and two files are joined in one sentence; both count as not sent yet.
  expect(question?.message).toContain('لم يصل إلى الخادم بعد: تغيير واحد وملفان على هذا الجهاز');
  question?.buttons.find(({ text }) => text === 'انتظار اكتمال الرفع')?.onPress?.();
  await left;
  expect(ofRana.resumeAll).toHaveBeenCalledWith('upload');
  expect(signOutAndPurge).not.toHaveBeenCalled();
});

it('offers to save a refused photo, for which nobody can wait, and calls it no copy of the server', async () => {
  const refused = [{ fileId: 'smile', name: 'ابتسامة.jpg' }];
  ofRana.sendPendingChanges.mockResolvedValue(0);
  ofRana.findFilesOnlyHere.mockResolvedValue({ unsent: 0, refused });
  const left = press();
  await vi.waitFor(() => expect(questions$.peek()).toHaveLength(1));
  const [question] = questions$.peek();
  questions$.set([]);
  // A refused file counts as a loss of 1, which leaves out the sentence that all is kept on the
  // server. With nothing unsent, the cancel button doesn't offer to wait.
  expect(question?.message).toContain('رفضه الخادم ولا يوجد إلا على هذا الجهاز: ملف واحد');
  expect(question?.message).not.toContain('محفوظة على الخادم');
  expect(question?.buttons.map(({ text }) => text)).not.toContain('انتظار اكتمال الرفع');
  question?.buttons.find(({ text }) => text === 'حفظ الملف على هذا الجهاز')?.onPress?.();
  await left;
  expect(saveRefusedDocuments).toHaveBeenCalledExactlyOnceWith(ofRana.files, refused);
  expect(signOutAndPurge).not.toHaveBeenCalled();
});

it('leads to what was typed and not saved, which nobody can send, instead of wiping it unasked', async () => {
  const tellWhere = vi.fn();
  const forget = answerForInput(() => true, { outlivesPage: true, tellWhere });
  const left = press();
  await vi.waitFor(() => expect(questions$.peek()).toHaveLength(1));
  const [question] = questions$.peek();
  questions$.set([]);
  question?.buttons.find(({ text }) => text === 'متابعة التعديل')?.onPress?.();
  await left;
  // Comes before the checks, so that a failing one doesn't leave the input behind for later tests.
  forget();
  expect(tellWhere).toHaveBeenCalledOnce();
  expect(ofRana.sendPendingChanges).not.toHaveBeenCalled();
});

it('marks unsent files as lost before it signs out, and signs out also if that fails', async () => {
  ofRana.sendPendingChanges.mockResolvedValue(0);
  ofRana.findFilesOnlyHere.mockResolvedValue({ unsent: 1, refused: [] });
  ofRana.giveUpUploads.mockImplementationOnce(async () => expect(signOutAndPurge).not.toHaveBeenCalled());
  ofRana.giveUpUploads.mockRejectedValueOnce(new Error('The database is closed'));
  // The first round's `giveUpUploads` succeeds, the second's rejects. Calls add up over both, so
  // `times` is also the expected total.
  for (const times of [1, 2]) {
    const left = press();
    expect(await agree()).toContain('ملف واحد');
    await left;
    expect(ofRana.giveUpUploads).toHaveBeenCalledTimes(times);
    expect(signOutAndPurge).toHaveBeenCalledTimes(times);
  }
});

it('asks only once if it is pressed again while the last changes are being sent', async () => {
  let answer = (_count: number) => {};
  ofRana.sendPendingChanges.mockReturnValueOnce(new Promise((resolve) => (answer = resolve))).mockResolvedValue(1);
  const left = press();
  // Returns at once, although it is another render of the hook: the flag for sending is shared by
  // the whole module.
  await press();
  answer(1);
  await agree();
  await left;
  expect(questions$.peek()).toEqual([]);
  expect(signOutAndPurge).toHaveBeenCalledOnce();
});

it('signs out only the user who was asked', async () => {
  ofRana.sendPendingChanges.mockResolvedValue(0);
  const left = press();
  // Changes the user while the question is open. The counts stay 0, so nothing else could stop the
  // sign-out.
  current.system = { of: 'huda' };
  await agree();
  await left;
  expect(signOutAndPurge).not.toHaveBeenCalled();
});
