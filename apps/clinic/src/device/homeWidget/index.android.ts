import { registerWidgetTaskHandler, requestWidgetUpdate } from 'react-native-android-widget';
import { chooseVariant } from './chooseVariant';
import { drawWidget } from './drawWidget';
import type { HomeWidget } from './HomeWidget';

const WITHOUT_PICTURE = ['WIDGET_ADDED', 'WIDGET_UPDATE', 'WIDGET_RESIZED'];

export const homeWidget: HomeWidget | undefined = {
  publish: (id, variants) =>
    requestWidgetUpdate({
      widgetName: id,
      renderWidget: (size) => {
        const { content } = chooseVariant(variants, size);
        return { light: drawWidget(content, 'light'), dark: drawWidget(content, 'dark') };
      },
    }),
  answerRequests: (draw) =>
    registerWidgetTaskHandler(async ({ widgetAction }) => {
      if (WITHOUT_PICTURE.includes(widgetAction)) await draw();
    }),
};
