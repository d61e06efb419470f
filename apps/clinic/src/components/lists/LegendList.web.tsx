import { type LegendListProps, LegendList as List } from '@legendapp/list/react-native';

type Props = LegendListProps<unknown>;

/** In browsers the list hands on to its element whatever it doesn't know: here in the words that an element knows. */
export const LegendList = (({ testID, keyboardShouldPersistTaps, nestedScrollEnabled, ...props }: Props) => (
  <List recycleItems={false} {...(props as Props)} {...{ 'data-testid': testID }} />
)) as typeof List;
