/*
 * Builds the pictures above the notes: rows of icons, an icon with chips, or an image. Each
 * factory takes its options once and returns a component without props, which `WhatsNewPage`
 * renders as the note's `Demonstration`. All three draw inside `Panel`, and take their colours
 * from `ACCENTS`.
 */
import type { ComponentType, ReactNode } from 'react';
import { type ImageSourcePropType, View } from 'react-native';
import { Icon, type IconComponent } from '#/components/Icon';
import { useReducedMotion } from '#/components/moving/useReducedMotion';
import { NamedImage } from '#/components/NamedImage';
import { Text } from '#/components/Text';
import { useLocale } from '#/library/locale/LocaleProvider';
import { clockMoment } from '#/library/locale/timeOfDayTexts';
import { mergeClasses } from '#/utils/mergeClasses';

/**
 * The class names are written out in full because Tailwind finds only whole names in the source;
 * one put together from the accent's name could end up without a style.
 */
const ACCENTS = {
  primary: {
    panel: 'bg-primary-50',
    icon: 'text-primary-600',
    chip: 'border-primary-200 bg-primary-100',
    highlight: 'border-primary-600',
  },
  success: {
    panel: 'bg-success-50',
    icon: 'text-success-600',
    chip: 'border-success-200 bg-success-100',
    highlight: 'border-success-600',
  },
  warning: {
    panel: 'bg-warning-50',
    icon: 'text-warning-600',
    chip: 'border-warning-200 bg-warning-100',
    highlight: 'border-warning-600',
  },
  info: {
    panel: 'bg-background-50',
    icon: 'text-typography-600',
    chip: 'border-outline-200 bg-background-100',
    highlight: 'border-typography-600',
  },
};
type Accent = keyof typeof ACCENTS;

/**
 * The fixed ratio gives every picture the same shape: a panel 500 wide is 200 high.
 */
const Panel = ({ accent, className, children }: { accent: Accent; className?: string; children: ReactNode }) => (
  <View
    className={mergeClasses(
      'aspect-[5/2] w-full items-center justify-center overflow-hidden rounded-xl',
      ACCENTS[accent].panel,
      className,
    )}
  >
    {children}
  </View>
);

type IconOptions = { icons: readonly IconComponent[]; accent?: Accent };

/**
 * Call the factories outside of rendering: each call makes a new component type, which React would
 * mount afresh.
 */
export const iconIllustration =
  ({ icons, accent = 'primary' }: IconOptions): ComponentType =>
  () => (
    <Panel accent={accent} className="flex-row gap-6">
      {icons.map((icon, place) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: they never change
        <Icon key={place} as={icon} className={mergeClasses('size-14', ACCENTS[accent].icon)} strokeWidth={1.5} />
      ))}
    </Panel>
  );

type ChipOptions = {
  icon: IconComponent;
  chips?: readonly string[];
  /** Shown instead of `chips`, in the clinic's format of times. */
  times?: readonly { hour: number; minute: number }[];
  /**
   * Counts from 0 in the list that is shown, be it `chips` or `times`. Without it no chip stands
   * out.
   */
  highlightedChip?: number;
  accent?: Accent;
};

export const chipsIllustration =
  ({ icon, chips = [], times, highlightedChip, accent = 'primary' }: ChipOptions): ComponentType =>
  () => {
    const { clockFormatter } = useLocale();
    const look = ACCENTS[accent];
    // Formatted while rendering, as the clinic's format comes from a hook. Without `times` this is
    // undefined and `chips` are used; an empty `times` still wins and shows no chips.
    const labels = times?.map(({ hour, minute }) => clockFormatter.format(clockMoment(hour, minute)));
    return (
      <Panel accent={accent} className="gap-2 px-2">
        <Icon as={icon} className={mergeClasses('size-10', look.icon)} strokeWidth={1.5} />
        <View className="flex-row flex-wrap justify-center gap-2">
          {(labels ?? chips).map((label, place) => {
            const isHighlighted = place === highlightedChip;
            // The label is also the key, so the labels of one illustration must differ.
            return (
              <View
                key={label}
                className={mergeClasses(
                  'justify-center rounded-full px-3 py-0.5',
                  look.chip,
                  isHighlighted ? `border-2 ${look.highlight}` : 'border',
                )}
              >
                <Text className={mergeClasses('text-sm', isHighlighted && 'font-bold')}>{label}</Text>
              </View>
            );
          })}
        </View>
      </Panel>
    );
  };

type ImageOptions = {
  source: ImageSourcePropType;
  /** Shown to users who want reduced motion. */
  stillSource?: ImageSourcePropType;
  /**
   * The name by which screen readers announce the image.
   */
  alt: string;
  accent?: Accent;
};

export const imageDemonstration =
  ({ source, stillSource, alt, accent = 'info' }: ImageOptions): ComponentType =>
  () => {
    // The hook comes first so that it runs on every render. Without a still picture, the moving
    // one is shown even to users who want reduced motion.
    const isStill = useReducedMotion() && stillSource !== undefined;
    return (
      <Panel accent={accent}>
        <NamedImage source={isStill ? stillSource : source} alt={alt} resizeMode="contain" className="h-full w-full" />
      </Panel>
    );
  };
