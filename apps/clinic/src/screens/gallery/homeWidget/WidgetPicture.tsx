/*
 * Draws a home-screen widget's description with React Native views, so that it can be seen inside
 * the app. WidgetPicture sets the outer size and hands the root element to Element, which chooses
 * a view by kind and recurses through drawAll into lists, rows and columns. The colour scheme is
 * passed down the whole way, because every colour is resolved only where it is drawn.
 */
import Plus from 'lucide-react-native/icons/plus';
import { Image, ScrollView, View, type ViewStyle } from 'react-native';
import { Text } from '#/components/Text';
import type { WidgetColor, WidgetElement, WidgetVariant } from '#/device/homeWidget';
import { widgetColors } from '#/device/homeWidget/widgetColors';
import type { ColorScheme } from '#/utils/colorMaths';

/**
 * A string is a name to look up in widgetColors; anything else already holds a colour for each
 * scheme. Undefined passes through, so the style property stays unset.
 */
const resolve = (color: WidgetColor | undefined, scheme: ColorScheme) =>
  color && (typeof color === 'string' ? widgetColors[color] : color)[scheme];

/** Takes the room that its neighbours leave. */
const REST: ViewStyle = { flex: 1, minWidth: 0 };

type Drawn = { element: WidgetElement; scheme: ColorScheme };

/**
 * The index is enough as a key only while the elements are never reordered.
 */
const drawAll = (elements: readonly WidgetElement[], scheme: ColorScheme) =>
  elements.map((element, index) => (
    // biome-ignore lint/suspicious/noArrayIndexKey: a picture never changes
    <Element key={index} element={element} scheme={scheme} />
  ));

function Element({ element, scheme }: Drawn) {
  switch (element.kind) {
    case 'text': {
      // Text is cut to one line unless maxLines says otherwise, and isFixed lifts the limit
      // altogether. The line height grows with the size: 10 gives 14.
      const { text, size, color, isBold, maxLines = 1, isFixed } = element;
      return (
        <Text
          numberOfLines={isFixed ? undefined : maxLines}
          className={isBold ? 'font-medium' : undefined}
          style={{ fontSize: size, lineHeight: size * 1.4, color: resolve(color, scheme) }}
        >
          {text}
        </Text>
      );
    }
    case 'space':
      // Without a size, the space stretches and pushes its neighbours apart; with one, it is a
      // fixed square, so it works in rows and columns alike.
      return <View style={element.size === undefined ? REST : { width: element.size, height: element.size }} />;
    case 'bar': {
      const { width, height, radius, color } = element;
      // A bar without a width fills what its row leaves over.
      const size = width === undefined ? REST : { width };
      return <View style={[size, { height, borderRadius: radius, backgroundColor: resolve(color, scheme) }]} />;
    }
    case 'image': {
      const { size } = element;
      // Only this name is drawn as an icon, tinted with the element's colour. Any other name shows
      // the app's own picture, which takes no tint.
      return element.name === 'widget_ic_add' ? (
        <Plus width={size} height={size} color={resolve(element.color, scheme)} />
      ) : (
        <Image
          source={require('#assets/device-icons/app-quorvelane.png')}
          style={{ width: size, height: size }}
          accessibilityLabel={element.label}
        />
      );
    }
    case 'list':
      return (
        // Focusable, so that the keyboard can scroll it: nothing inside takes the focus.
        <ScrollView tabIndex={0} style={{ flex: 1 }}>
          {drawAll(element.children, scheme)}
        </ScrollView>
      );
    default: {
      // Handles the remaining kinds, whose name is used directly as the flex direction. A new kind
      // that is not a direction needs a case of its own above. The border is 1 wide when a border
      // colour is given, and any fills value other than "middle" aligns the children to the top.
      const { kind, children, width, grows, minHeight, padding = {}, background, border, radius, fills } = element;
      return (
        <View
          style={{
            flexDirection: kind,
            width,
            minHeight,
            paddingTop: padding.top,
            paddingBottom: padding.bottom,
            paddingHorizontal: padding.sides,
            borderRadius: radius,
            backgroundColor: resolve(background, scheme),
            borderWidth: border && 1,
            borderColor: resolve(border, scheme),
            ...(kind === 'row' && { alignItems: 'center' }),
            ...(fills && { height: '100%', justifyContent: fills === 'middle' ? 'center' : 'flex-start' }),
            ...(grows && REST),
          }}
        >
          {drawAll(children, scheme)}
        </View>
      );
    }
  }
}

/** One size of the widget as a phone draws it. */
export const WidgetPicture = ({
  variant: { size, content },
  scheme,
}: {
  variant: WidgetVariant;
  scheme: ColorScheme;
}) => (
  <View style={size}>
    <Element element={content} scheme={scheme} />
  </View>
);
