// @ts-expect-error: its types lie elsewhere
import { AndroidWidget } from 'react-native-android-widget/lib/module/AndroidWidget';
import { expect, it, vi } from 'vitest';
import type { WidgetVariant } from './HomeWidget';
import { homeWidget } from './index.android';

const text = (text: string): WidgetVariant['content'] => ({ kind: 'text', text, size: 12, color: 'outline' });
/**
 * Both are equally wide, so that only the height decides between them.
 */
const layOut = vi.fn((): WidgetVariant[] => [
  { size: { width: 250, height: 180 }, content: text('small') },
  { size: { width: 250, height: 320 }, content: text('high') },
]);

it('draws each placed widget in its own size, lays out nothing without any, and reports a failure', async () => {
  const getWidgetInfo = vi.spyOn(AndroidWidget, 'getWidgetInfo').mockResolvedValue([]);
  const drawWidgetById = vi.spyOn(AndroidWidget, 'drawWidgetById');
  await homeWidget?.publish('today', layOut);
  // With nothing placed, `publish` returns before it lays anything out.
  expect(layOut).not.toHaveBeenCalled();

  // 200 high has room for the variant of 180 only, 330 also for that of 320.
  getWidgetInfo.mockResolvedValue([
    { widgetId: 7, width: 260, height: 200 },
    { widgetId: 9, width: 260, height: 330 },
  ]);
  await homeWidget?.publish('today', layOut);
  // The dark `outline` of `widgetColors`: each request carries both schemes.
  const dark = { props: { color: '#8e9099' } };
  expect(drawWidgetById.mock.calls).toMatchObject([
    [{ light: { props: { text: 'small' } }, dark }, 'today', 7],
    [{ light: { props: { text: 'high' } }, dark }, 'today', 9],
  ]);

  // Both widgets are still placed. `publish` awaits each request, so the first error ends the loop
  // and reaches its caller.
  drawWidgetById.mockImplementation(() => {
    throw new Error('no room');
  });
  await expect(homeWidget?.publish('today', layOut)).rejects.toThrow('no room');
});
