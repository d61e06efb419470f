/*
 * Draws the placed widgets of one name on Android, and passes on the system's requests for a
 * picture. `publish` lays out once, then gives each widget the largest variant that fits, in both
 * colour schemes.
 */
import { getWidgetInfo, registerWidgetTaskHandler, requestWidgetUpdateById } from 'react-native-android-widget';
import { chooseVariant } from './chooseVariant';
import { drawWidget } from './drawWidget';
import type { HomeWidget } from './HomeWidget';

const WITHOUT_PICTURE = ['WIDGET_ADDED', 'WIDGET_UPDATE', 'WIDGET_RESIZED'];

export const homeWidget: HomeWidget | undefined = {
  publish: async (id, layOut) => {
    const placed = await getWidgetInfo(id);
    if (placed.length === 0) return;
    // An empty result would make `chooseVariant` throw for the first widget.
    const variants = layOut();
    // One by one: the library reports no failure of a request for all of them.
    for (const { widgetId } of placed) {
      await requestWidgetUpdateById({
        widgetName: id,
        widgetId,
        renderWidget: (size) => {
          const { content } = chooseVariant(variants, size);
          return { light: drawWidget(content, 'light'), dark: drawWidget(content, 'dark') };
        },
      });
    }
  },
  answerRequests: (draw) =>
    registerWidgetTaskHandler(async ({ widgetAction }) => {
      // Awaited, so that the handler's promise settles only after the drawing.
      if (WITHOUT_PICTURE.includes(widgetAction)) await draw();
    }),
};
