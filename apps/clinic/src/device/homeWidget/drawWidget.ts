import { createElement, type JSX } from 'react';
import {
  FlexWidget,
  type FlexWidgetStyle,
  ImageWidget,
  ListWidget,
  SvgWidget,
  TextWidget,
} from 'react-native-android-widget';
import type { ColorScheme } from '#/utils/colorMaths';
import type { WidgetColor, WidgetElement, WidgetText } from './HomeWidget';
import { widgetColors } from './widgetColors';

const FILL = 'match_parent';

type Color = `#${string}`;

/** The library reads "rgba()", but takes "rgb()" for white. */
const resolve = (color: WidgetColor, scheme: ColorScheme) =>
  (typeof color === 'string' ? widgetColors[color] : color)[scheme].replace(/^rgb\((.*)\)$/, 'rgba($1, 1)') as Color;

const plusIn = (color: string) =>
  `<svg xmlns="http://www.w3.org/2000/svg" width="24" height="24" viewBox="0 0 24 24"><path d="M5 12h14M12 5v14" fill="none" stroke="${color}" stroke-width="2" stroke-linecap="round"/></svg>`;

/** What a screen reader says of something that can be pressed: the library draws it as one picture. */
const textsIn = (element: WidgetElement): string[] => {
  if (element.kind === 'text') return [element.text];
  if (!('children' in element)) return [];
  return element.children.flatMap((child) => ('link' in child && child.link ? [] : textsIn(child)));
};

const openLink = (element: WidgetElement) =>
  'link' in element && element.link
    ? {
        clickAction: 'OPEN_URI',
        clickActionData: { uri: element.link },
        accessibilityLabel: textsIn(element).join('، '),
      }
    : {};

const drawText = (
  { text, size, color, isBold, maxLines = 1, isFixed }: WidgetText,
  scheme: ColorScheme,
  isInRow: boolean,
) =>
  createElement(TextWidget, {
    text,
    maxLines,
    allowFontScaling: !isFixed,
    ...(!isFixed && { truncate: 'END' as const }),
    style: {
      fontSize: size,
      color: resolve(color, scheme),
      fontWeight: isBold ? '500' : 'normal',
      textAlign: 'right',
      ...(!isInRow && { width: FILL }),
    },
  });

/**
 * The library keeps each row of a list as a picture, names and all, until the widget is drawn with another list. So
 * every widget has one, if only an empty one.
 */
const NO_ROWS = createElement(ListWidget, { style: { height: 1 } });

/** Without `width: 0`, the library would first give it the room of its content, and cut what stands beside it. */
const REST_OF_ROW = { flex: 1, width: 0 };

/**
 * The description in the elements of `react-native-android-widget`. That library draws where the phone's language is
 * unknown, always from left to right, so each row is reversed.
 */
export const drawWidget = (element: WidgetElement, scheme: ColorScheme, isInRow = false): JSX.Element => {
  switch (element.kind) {
    case 'text':
      return drawText(element, scheme, isInRow);
    case 'space': {
      const { size } = element;
      return createElement(FlexWidget, { style: size === undefined ? REST_OF_ROW : { width: size, height: size } });
    }
    case 'bar': {
      const { width, height, radius = 0, color } = element;
      return createElement(FlexWidget, {
        style: {
          height,
          borderRadius: radius,
          backgroundColor: resolve(color, scheme),
          ...(width === undefined ? REST_OF_ROW : { width }),
        },
      });
    }
    case 'image': {
      const { size } = element;
      const style = { width: size, height: size };
      return element.name === 'widget_ic_add'
        ? createElement(SvgWidget, { svg: plusIn(resolve(element.color, scheme)), style })
        : createElement(ImageWidget, {
            image: require('#assets/device-icons/app-quorvelane.png'),
            imageWidth: size,
            imageHeight: size,
            accessibilityLabel: element.label,
            style,
          });
    }
    case 'list':
      return createElement(
        FlexWidget,
        { style: { flex: 1, height: 0, width: FILL } },
        createElement(ListWidget, {}, ...element.children.map((child) => drawWidget(child, scheme))),
      );
    case 'column':
    case 'row': {
      const { kind, children, width, grows, minHeight, padding = {}, background, border, radius = 0, fills } = element;
      const isRow = kind === 'row';
      const style: FlexWidgetStyle = {
        flexDirection: kind,
        borderRadius: radius,
        paddingTop: padding.top ?? 0,
        paddingBottom: padding.bottom ?? 0,
        paddingHorizontal: padding.sides ?? 0,
        ...(isRow && { alignItems: 'center' }),
        ...(fills && { height: FILL, justifyContent: fills === 'middle' ? 'center' : 'flex-start' }),
        ...(background && { backgroundColor: resolve(background, scheme) }),
        ...(border && { borderWidth: 1, borderColor: resolve(border, scheme) }),
        ...(grows ? REST_OF_ROW : { width: width ?? (isInRow ? 'wrap_content' : FILL) }),
      };
      const drawn = children.map((child) => drawWidget(child, scheme, isRow));
      // The library knows no minimal height: an element of that height, and of no width, stands in the row.
      const strut =
        minHeight === undefined ? [] : [createElement(FlexWidget, { style: { width: 0, height: minHeight } })];
      const lacksList = fills && !children.some((child) => child.kind === 'list');
      return createElement(
        FlexWidget,
        { style, ...openLink(element) },
        ...(isRow ? drawn.reverse() : drawn),
        ...strut,
        ...(lacksList ? [NO_ROWS] : []),
      );
    }
  }
};
