/*
 * Draws hub tiles as a grid of two columns and reports the target of the pressed one. Tiles whose
 * ability the user lacks are left out before drawing. It doesn't navigate itself: the caller
 * decides what has to happen before the target opens.
 */
import type { Href } from 'expo-router';
import { Pressable, View } from 'react-native';
import { Icon } from '#/components/Icon';
import { Text } from '#/components/Text';
import { useAbilityChecker } from '#/library/permissions/abilityChecker';
import { mergeClasses } from '#/utils/mergeClasses';
import type { HubTile } from './hubTiles';

type Props = {
  tiles: readonly HubTile[];
  /**
   * Looked up by tile id. The loose key type means that a missing label shows as an empty text,
   * not as a type error.
   */
  labels: Readonly<Record<string, string>>;
  onPick: (target: Href) => void;
};

/**
 * Class names are written out in full, since Tailwind finds them by scanning the source and would
 * miss names put together at run time.
 */
const TINTS = {
  primary: { square: 'bg-primary-100', icon: 'text-primary-700' },
  success: { square: 'bg-success-100', icon: 'text-success-700' },
};

/** The pages that a new user can open first, as far as their rights reach. */
export function Tiles({ tiles, labels, onPick }: Props) {
  const checker = useAbilityChecker();
  // Without a checker, tiles that need an ability stay hidden, while those without one are shown.
  const shown = tiles.filter(({ ability }) => !ability || checker?.check(ability).ok);
  return (
    <View className="-m-1.5 flex-row flex-wrap">
      {shown.map(({ id, icon, target, hero, tint = 'primary' }) => (
        <View key={id} className="w-1/2 p-1.5">
          <Pressable
            role="button"
            testID={`onboarding-hub-${id}`}
            onPress={() => onPick(target)}
            className={mergeClasses(
              'min-h-28 grow justify-between gap-3 rounded-lg p-4',
              hero
                ? 'bg-primary-600 active:bg-primary-700 web:hover:bg-primary-700'
                : 'border border-outline-300 active:bg-background-200 web:hover:bg-background-100',
            )}
          >
            <View
              className={mergeClasses(
                'size-10 items-center justify-center rounded-md',
                hero ? 'bg-background-0/20' : TINTS[tint].square,
              )}
            >
              <Icon as={icon} className={mergeClasses('size-5', hero ? 'text-background-0' : TINTS[tint].icon)} />
            </View>
            <Text className={mergeClasses('font-medium text-sm', hero && 'text-background-0')}>{labels[id]}</Text>
          </Pressable>
        </View>
      ))}
    </View>
  );
}
