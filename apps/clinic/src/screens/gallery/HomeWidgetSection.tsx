/*
 * Draws the home screen widget in six samples: three situations (with appointments, without,
 * signed out), each in a light and a dark scheme. The variants of a picture are told apart by
 * height, so two sizes of equal height would clash as keys.
 */
import { View } from 'react-native';
import { renderSignedOutVariants, renderUpcomingAppointmentsVariants } from '../homeWidget/homeWidgetPicture';
import { madeUpWidgetItems } from './homeWidget/madeUpWidgetItems';
import { WidgetPicture } from './homeWidget/WidgetPicture';
import { Sample } from './Sample';

/**
 * Fixed, so the pictures do not change with the day. Without an offset the string is read as local
 * time, 10:40 wherever it runs.
 */
const now = new Date('2027-12-29T10:40');
/**
 * Rendered once, when the module loads; both schemes reuse the same variants.
 */
const PICTURES = [
  { title: 'بمواعيد', variants: renderUpcomingAppointmentsVariants(madeUpWidgetItems, now) },
  { title: 'بلا مواعيد', variants: renderUpcomingAppointmentsVariants([], now) },
  { title: 'بلا حساب', variants: renderSignedOutVariants() },
];

/** The widget of a phone's home screen, drawn in the browser. */
export const HomeWidgetSection = () =>
  (['light', 'dark'] as const).map((scheme) =>
    PICTURES.map(({ title, variants }) => (
      <Sample key={`${title}-${scheme}`} title={title}>
        <View className="flex-row flex-wrap items-start gap-6" testID={`widget-${scheme}`}>
          {variants.map((variant) => (
            <WidgetPicture key={variant.size.height} variant={variant} scheme={scheme} />
          ))}
        </View>
      </Sample>
    )),
  );
