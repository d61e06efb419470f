import { act, fireEvent, screen } from '@testing-library/react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import type { ExplorerDocument } from '#/records/documents/ExplorerDocument';
import { openTestClinic } from '#test/openTestClinic';
import type { ImageSource } from '../source/useImageSource';
import ImageViewer from './ImageViewer';

const source = vi.hoisted(() => ({ current: {} as ImageSource }));
vi.mock('../source/useImageSource', () => ({ useImageSource: () => source.current }));

let clinic: Awaited<ReturnType<typeof openTestClinic>>;
beforeEach(async () => {
  clinic = await openTestClinic();
  const found = { status: 'ready', url: 'blob:page', isRemote: false, placeholder: null, errorKind: null } as const;
  source.current = { ...found, retry: vi.fn(), replace: vi.fn() };
});
afterEach(() => clinic.close());

const show = (more = {}) =>
  clinic.show(<ImageViewer document={{ id: 'x-ray', name: 'x-ray', ...more } as ExplorerDocument} active />);
const pictures = () => [...document.querySelectorAll('img')].map(({ src }) => src);
const failToDraw = () =>
  act(async () => void fireEvent.error(document.querySelectorAll('img')[pictures().length - 1] as Element));

it('says that a damaged picture cannot be shown, and asks the source for another copy', async () => {
  await show();
  await failToDraw();
  expect(screen.getByText('تعذّر عرض الصورة')).toBeTruthy();
  expect(pictures()).toEqual([]);
  expect(source.current.replace).toHaveBeenCalledOnce();
});

it('offers another application for a picture whose type this device does not draw', async () => {
  await show({ mime_type: 'image/tiff' });
  expect(pictures()).toEqual(['blob:page']);
  await failToDraw();
  expect(screen.getByRole('button', { name: 'فتح في تطبيق آخر' })).toBeTruthy();
  expect(screen.queryByText('تعذّر عرض الصورة')).toBeNull();
});

const SMALL = 'صورة مصغّرة، والصورة الكاملة غير متاحة الآن';

it('keeps the thumbnail when the picture itself cannot be drawn, and says that it is one', async () => {
  source.current.placeholder = 'data:image/png;base64,AAAA';
  await show();
  expect(pictures()).toEqual(['data:image/png;base64,AAAA', 'blob:page']);
  expect(screen.queryByText(SMALL)).toBeNull();
  await failToDraw();
  expect(pictures()).toEqual(['data:image/png;base64,AAAA']);
  expect(screen.queryByText('تعذّر عرض الصورة')).toBeNull();
  expect(screen.getByText(SMALL)).toBeTruthy();
});

it('offers a retry only where that can help', async () => {
  Object.assign(source.current, { status: 'error', url: null, errorKind: 'network' });
  const user = await show();
  await user.click(screen.getByRole('button', { name: 'إعادة المحاولة' }));
  expect(source.current.retry).toHaveBeenCalledOnce();
  source.current = { ...source.current, errorKind: 'offline-uncached' };
  await show();
  expect(screen.getByText('غير متاح دون إنترنت')).toBeTruthy();
  expect(screen.getAllByRole('button')).toHaveLength(1);
});
