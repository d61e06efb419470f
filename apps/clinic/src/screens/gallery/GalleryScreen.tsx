/*
 * Lays out the whole gallery as one scrolling page: a heading, a row of appearance toggles, then
 * the entries of `sections` in their order, with each `id` serving as React key and test id. The
 * toggles write straight to the theme observables, so a choice reaches whatever else reads them,
 * and the samples underneath can be seen in that theme, density, font size and colour. No
 * appearance state is held here.
 */
import { useValue } from '@legendapp/state/react';
import { ScrollView, View } from 'react-native';
import { SafeAreaView } from 'react-native-safe-area-context';
import { QuickActionPillSegmentedToggle } from '#/components/pills/QuickActionPillSegmentedToggle';
import { SectionHeader } from '#/components/SectionHeader';
import { Text } from '#/components/Text';
import { densityMode$, fontSizeMode$ } from '#/library/theme/scaling';
import { primaryColor$, themeMode$ } from '#/library/theme/themeMode';
import { sections } from './sections';

/**
 * The order matters twice: the first colour stands in when no clinic colour is set, and the labels
 * in `Choices` are matched to the colours by position.
 */
const clinicColors = ['#2f7680', '#b45309', '#7c3aed'] as const;

/** The whole component kit, for looking at it and trying it. */
export const GalleryScreen = () => (
  <SafeAreaView style={{ flex: 1 }}>
    <ScrollView className="bg-background-0" keyboardShouldPersistTaps="handled">
      <View role="main" className="mx-auto w-full max-w-[1200px] gap-2 pb-16">
        <Text role="heading" aria-level={1} className="px-4 pt-6 font-semibold text-xl">
          معرض الواجهة
        </Text>
        <Choices />
        {sections.map(({ id, title, Section }) => (
          <View key={id} testID={`section-${id}`}>
            <SectionHeader title={title} />
            <View className="gap-5 px-4">
              <Section />
            </View>
          </View>
        ))}
      </View>
    </ScrollView>
  </SafeAreaView>
);

/**
 * Each toggle is controlled: its value comes from an observable, a press sets that observable, and
 * the subscription brings the new value back into the toggle. Changes made elsewhere therefore
 * show up here as well.
 */
function Choices() {
  const theme = useValue(themeMode$);
  const density = useValue(densityMode$);
  const fontSize = useValue(fontSizeMode$);
  // Covers just null and undefined, and affects the display alone: the first colour looks
  // selected, but nothing is stored until someone presses an option. A stored colour that is not
  // in the list matches none of the options. A fourth colour without a label of its own would show
  // its hex code.
  const color = useValue(primaryColor$) ?? clinicColors[0];
  return (
    <View className="flex-row flex-wrap gap-4 px-4 pt-3">
      <QuickActionPillSegmentedToggle
        testID="theme"
        label="المظهر"
        value={theme}
        onChange={(value) => themeMode$.set(value)}
        options={[
          { value: 'system', label: 'الجهاز' },
          { value: 'light', label: 'فاتح' },
          { value: 'dark', label: 'داكن' },
        ]}
      />
      <QuickActionPillSegmentedToggle
        testID="density"
        label="التباعد"
        value={density}
        onChange={(value) => densityMode$.set(value)}
        options={[
          { value: 'auto', label: 'تلقائي' },
          { value: 'comfortable', label: 'مريح' },
          { value: 'compact', label: 'مدمج' },
        ]}
      />
      <QuickActionPillSegmentedToggle
        testID="font-size"
        label="الخطّ"
        value={fontSize}
        onChange={(value) => fontSizeMode$.set(value)}
        options={[
          { value: 'xs', label: 'أصغر' },
          { value: 'sm', label: 'صغير' },
          { value: 'md', label: 'عادي' },
          { value: 'lg', label: 'كبير' },
          { value: 'xl', label: 'أكبر' },
        ]}
      />
      <QuickActionPillSegmentedToggle
        testID="color"
        label="لون العيادة"
        value={color}
        onChange={(value) => primaryColor$.set(value)}
        options={clinicColors.map((value, index) => ({
          value,
          label: ['بترولي', 'كهرماني', 'بنفسجي'][index] ?? value,
        }))}
      />
    </View>
  );
}
