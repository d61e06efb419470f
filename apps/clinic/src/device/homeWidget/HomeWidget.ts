import type { widgetColors } from './widgetColors';

export type WidgetColor = keyof typeof widgetColors | Readonly<{ light: string; dark: string }>;

type Box = {
  children: readonly WidgetElement[];
  width?: number;
  /** Takes what is left in its row. */
  grows?: boolean;
  /** Boxes grow with their texts, and texts with the phone's font size. */
  minHeight?: number;
  padding?: Readonly<{ top?: number; bottom?: number; sides?: number }>;
  background?: WidgetColor;
  border?: WidgetColor;
  radius?: number;
  /** Makes the box as high as the widget, with its content at the top or in the middle. */
  fills?: 'top' | 'middle';
  /** Where a press leads in the application. */
  link?: string;
};

export type WidgetText = {
  kind: 'text';
  text: string;
  size: number;
  color: WidgetColor;
  isBold?: boolean;
  /** One, unless said otherwise. What doesn't fit is cut. */
  maxLines?: number;
  /** Ignores the phone's font size, with which the text might not fit: times are never cut. */
  isFixed?: boolean;
};

/** All sizes are in the phone's layout pixels, as in styles. */
export type WidgetElement =
  | ({ kind: 'column' } & Box)
  /** From the right edge to the left, whatever the phone's language. */
  | ({ kind: 'row' } & Box)
  /** Takes the height that is left, and scrolls. */
  | { kind: 'list'; children: readonly WidgetElement[] }
  | WidgetText
  /** Without a width it takes what is left in its row. */
  | { kind: 'bar'; width?: number; height: number; radius?: number; color: WidgetColor }
  /** Without a size it takes what is left in its row. */
  | { kind: 'space'; size?: number }
  | { kind: 'image'; name: 'widget_app_icon'; size: number; label: string }
  | { kind: 'image'; name: 'widget_ic_add'; size: number; color: WidgetColor };

/** One picture, for widgets of at least this size. */
export type WidgetVariant = { size: { width: number; height: number }; content: WidgetElement };

/** What stands on the phone's home screen and is drawn by the application, whether it is open or not. */
export type HomeWidget = {
  /**
   * Draws all widgets of this kind that people placed, each by the largest variant that fits. Most phones have none,
   * and lay out nothing: formatting dates is slow there.
   */
  publish: (id: string, layOut: () => readonly WidgetVariant[]) => Promise<void>;
  /**
   * A widget that was placed or resized has no picture until one is published. Must be called at each start: the system
   * may start the application for that alone.
   */
  answerRequests: (draw: () => Promise<unknown>) => void;
};
