/*
 * Prints a grid of the icons with their names underneath, taken from the exports of the icon
 * module plus five that live beside the records they belong to.
 */
import { View } from 'react-native';
import { Icon } from '#/components/Icon';
import * as icons from '#/components/icons';
import { Text } from '#/components/Text';
import { DentalProthesis } from '#/records/labs/DentalProthesis';
import { PatientLabelsIcon, TreatmentLabelsIcon } from '#/records/patients/labels/labelIcons';
import { TeethIcon } from '#/records/teeth/TeethIcon';
import { ToothMissing } from '#/records/teeth/ToothMissing';

/**
 * The object key becomes both caption and React key. An icon listed after the spread replaces an
 * export of the same name. Whatever the icon module exports gets drawn, so its exports all have to
 * be components.
 */
const all = { ...icons, DentalProthesis, PatientLabelsIcon, TeethIcon, ToothMissing, TreatmentLabelsIcon };

export const IconsSection = () => (
  <View className="flex-row flex-wrap gap-4">
    {Object.entries(all).map(([name, icon]) => (
      <View key={name} className="w-24 items-center gap-1">
        <Icon as={icon} className="size-6 text-primary-700" />
        <Text numberOfLines={1} className="text-2xs text-typography-500">
          {name}
        </Text>
      </View>
    ))}
  </View>
);
