import { homeWidget } from '#/device/homeWidget';
import { session$ } from '#/library/session/state';
import type { KeptWidget } from '#/library/startup/startUp';
import { initWidgetRefreshTriggers } from './initWidgetRefreshTriggers';
import { publishSignedOutWidget } from './publishWidget';
import { runWidgetRefreshNow, widgetTaskDefinition } from './refreshWidget';

/** The widget for the application's start, which keeps it up to date. Undefined where the system has no widgets. */
export const keptWidget: KeptWidget | undefined = homeWidget && {
  task: widgetTaskDefinition,
  start: () => {
    initWidgetRefreshTriggers();
    // Without a session, a refresh would wait half a minute for one.
    homeWidget?.answerRequests(() => (session$.peek() === null ? publishSignedOutWidget() : runWidgetRefreshNow()));
  },
};
