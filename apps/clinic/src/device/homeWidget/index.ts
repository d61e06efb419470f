import type { HomeWidget } from './HomeWidget';

export type { HomeWidget, WidgetColor, WidgetElement, WidgetText, WidgetVariant } from './HomeWidget';

/** On iPhones and in browsers there is none that an application could draw. */
export const homeWidget: HomeWidget | undefined = undefined;
