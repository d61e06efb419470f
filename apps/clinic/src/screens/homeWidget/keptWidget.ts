import { homeWidget } from '#/device/homeWidget';
import { session$ } from '#/library/session/state';
import type { KeptWidget } from '#/library/startup/startUp';
import { initWidgetRefreshTriggers } from './initWidgetRefreshTriggers';
import { publishSignedOutWidget } from './publishWidget';
import { runWidgetRefreshNow, widgetTaskDefinition } from './refreshWidget';

/** Where the system has widgets, the start keeps this one up to date. */
export const keptWidget: KeptWidget | undefined = homeWidget && {
  task: widgetTaskDefinition,
  start: () => {
    initWidgetRefreshTriggers();
    // A refresh would first wait half a minute for somebody to be signed in.
    homeWidget?.answerRequests(() => (session$.peek() === null ? publishSignedOutWidget() : runWidgetRefreshNow()));
  },
};
