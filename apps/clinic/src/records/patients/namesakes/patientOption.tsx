import { View } from 'react-native';
import type { RenderItem } from '#/components/pickers/OptionRow';
import { NamesakeNumbers } from './NamesakeNumbers';
import type { useNamesakes } from './useNamesakes';

/** Renders a patient in a picker's list, with file and phone number if others have the same name. */
export const patientOption =
  (namesakeOf: ReturnType<typeof useNamesakes>): RenderItem =>
  (item, { defaultRender, ...state }) => {
    const namesake = namesakeOf(item.key);
    if (!namesake) return defaultRender(item, state);
    return (
      <View className="min-w-0 flex-1">
        <View className="flex-row items-center gap-3">{defaultRender(item, state)}</View>
        <NamesakeNumbers {...namesake} />
      </View>
    );
  };
