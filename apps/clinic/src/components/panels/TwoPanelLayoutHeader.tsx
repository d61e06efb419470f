import { type Href, useNavigation, useRouter } from 'expo-router';
import type { ComponentProps } from 'react';
import { ScreenHeader } from '../ScreenHeader';
import { useTwoPanelLayoutSlots } from './TwoPanelProvider';

type Props = Omit<ComponentProps<typeof ScreenHeader>, 'onBack'> & {
  /** Shows the back button also while the other panel is visible. */
  alwaysShowBack?: boolean;
  back?: { href?: Href; onBack?: () => void };
};

type Navigator = { getState(): { type: string; index: number } | undefined };
/** Whether a stack has another screen beneath. The index of a tab navigator only says which tab is open. */
export const isOnTop = (navigation: Navigator | undefined) => {
  const state = navigation?.getState();
  return state?.type === 'stack' && state.index > 0;
};

/** The header of one of two panels. It has a back button only if the other panel isn't visible. */
export function TwoPanelLayoutHeader({ alwaysShowBack = false, back, ...header }: Props) {
  const router = useRouter();
  const navigation = useNavigation();
  const slots = useTwoPanelLayoutSlots();
  const parent = navigation.getParent();

  const goBack = () => {
    if (isOnTop(navigation)) navigation.goBack();
    else if (isOnTop(parent)) parent?.goBack();
    else if (back?.href) router.replace(back.href);
    else navigation.goBack();
  };
  const isBackShown = back !== undefined && (slots.length === 1 || alwaysShowBack);
  return <ScreenHeader {...header} onBack={isBackShown ? (back.onBack ?? goBack) : null} />;
}
