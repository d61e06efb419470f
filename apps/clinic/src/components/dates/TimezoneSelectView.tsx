/*
 * Lists time zones as radio buttons, each with its name in the current locale above its
 * identifier. The identifiers come from the engine or, failing that, from a short fixed list.
 * Pressing a row reports the identifier, never the translated name, and then signals completion.
 * The chosen zone is the parent's and is only compared with the rows.
 */
import { useState } from 'react';
import { Pressable, View } from 'react-native';
import { useLocale } from '#/library/locale/LocaleProvider';
import { mergeClasses } from '#/utils/mergeClasses';
import { LegendList } from '../lists/LegendList';
import { radioKeys, radioTabIndex } from '../radioKeys';
import { Text } from '../Text';

/**
 * Used where the engine cannot list its zones, so the choice is then limited to these.
 */
const FALLBACK_ZONES = [
  'UTC',
  'America/New_York',
  'America/Chicago',
  'America/Denver',
  'America/Los_Angeles',
  'Europe/London',
  'Europe/Paris',
  'Europe/Berlin',
  'Asia/Tokyo',
  'Asia/Shanghai',
  'Australia/Sydney',
  'Africa/Cairo',
];

const listZones = (): string[] => {
  // Engines without `Intl.supportedValuesOf` throw on this call, which is caught like any other
  // failure of it.
  try {
    return Intl.supportedValuesOf('timeZone');
  } catch {
    return FALLBACK_ZONES;
  }
};

/** What a zone is called here at this time of the year; its identifier where it has no name. */
const nameOfZone = (zone: string, locale: string) => {
  try {
    // The formatter returns the parts of a date along with the zone's name, so the name has to be
    // picked out by its type.
    const parts = new Intl.DateTimeFormat(locale, { timeZone: zone, timeZoneName: 'long' }).formatToParts(new Date());
    return parts.find(({ type }) => type === 'timeZoneName')?.value ?? zone;
  } catch {
    // An identifier that the engine does not know makes the formatter throw; the row then shows
    // the identifier twice instead of breaking the list.
    return zone;
  }
};

type Props = {
  /**
   * May be missing or not in the list: no row is checked then, and the list starts at the top,
   * because the -1 of `indexOf` is raised to 0.
   */
  value: string | null | undefined;
  onChange: (zone: string) => void;
  width: number;
  height: number;
  onComplete?: () => void;
};

/** Picks one of all time zones that the device knows. */
export function TimezoneSelectView({ value, onChange, width, height, onComplete }: Props) {
  const { locale } = useLocale();
  // Passed as a function, so the zones are listed once when the view mounts and keep their order
  // between renders.
  const [zones] = useState(listZones);
  return (
    <View
      role="radiogroup"
      aria-label="المنطقة الزمنية"
      style={{ width, height }}
      {...radioKeys({ isChosenAtOnce: false })}
    >
      <Text className="border-outline-200 border-b p-3 text-sm text-typography-500">اختر المنطقة الزمنية</Text>
      <LegendList
        data={zones}
        extraData={value}
        keyExtractor={(zone) => zone}
        estimatedItemSize={56}
        initialScrollIndex={Math.max(0, zones.indexOf(value ?? ''))}
        renderItem={({ item: zone, index }) => (
          <Pressable
            role="radio"
            aria-checked={zone === value}
            tabIndex={radioTabIndex(zone === value, index === 0, zones.includes(value ?? ''))}
            onPress={() => {
              onChange(zone);
              onComplete?.();
            }}
            className={mergeClasses('min-h-14 justify-center px-3 py-1', zone === value && 'bg-primary-50')}
          >
            <Text className={mergeClasses('text-sm', zone === value && 'font-semibold')}>
              {nameOfZone(zone, locale)}
            </Text>
            <Text className="text-typography-500 text-xs">{zone}</Text>
          </Pressable>
        )}
      />
    </View>
  );
}
