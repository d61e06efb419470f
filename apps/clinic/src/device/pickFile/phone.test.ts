/*
 * Runs the phone's picker as on an iPhone, where a dialog first asks for the place. The mocked
 * dialog presses a button by its text and each mocked picker returns one fixed file, so the result
 * shows which way was taken.
 */
import { expect, it, vi } from 'vitest';
import { showAlert } from '../alert';
import { pickAddresses } from './index.ts';

vi.mock('react-native', () => ({ Platform: { OS: 'ios' } }));
vi.mock('expo-file-system', () => import('../files/fixtures/expoFileSystem'));
vi.mock('../alert', () => ({ showAlert: vi.fn() }));
vi.mock('expo-image-picker', () => ({
  UIImagePickerPreferredAssetRepresentationMode: {},
  // Gives no MIME type, though the test expects image/jpeg for this photo.
  launchImageLibraryAsync: async () => ({ assets: [{ uri: 'file:///cache/a.jpg', fileName: 'سن.jpg' }] }),
}));
vi.mock('expo-document-picker', () => ({
  getDocumentAsync: async () => ({
    assets: [{ uri: 'file:///cache/b', name: 'تقرير.pdf', mimeType: 'application/pdf' }],
  }),
}));

it.each([
  ['من مكتبة الصور', ['سن.jpg image/jpeg']],
  ['من تطبيق الملفات', ['تقرير.pdf application/pdf']],
  ['إلغاء', []],
])('takes photos and files on an iPhone: %s', async (wanted, picked) => {
  vi.mocked(showAlert).mockImplementation((_title, _message, buttons) =>
    buttons?.find(({ text }) => text === wanted)?.onPress?.(),
  );
  const found = await pickAddresses(['image/jpeg', 'application/pdf'], { allowsSeveral: true });
  expect(found.map(({ name, mimeType }) => `${name} ${mimeType}`)).toEqual(picked);
});

it('asks once, however often that is pressed before the answer', async () => {
  let answer = () => {};
  // Clears the calls of the cases above, which would otherwise count in the last expectation.
  vi.mocked(showAlert)
    .mockClear()
    .mockImplementation((_title, _message, buttons) => {
      // Keeps the press for later, so the second request arrives while the first still waits for
      // its answer.
      answer = () => buttons?.find(({ text }) => text === 'من تطبيق الملفات')?.onPress?.();
    });
  const picked = pickAddresses(['application/pdf']);
  expect(await pickAddresses(['application/pdf'])).toEqual([]);
  answer();
  expect(await picked).toHaveLength(1);
  expect(showAlert).toHaveBeenCalledOnce();
});
