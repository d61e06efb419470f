import { useIsFocused } from 'expo-router';
import { useIsTabInFront } from '#/components/tabs/tabInFront';

/** Whether the tab is in front, and so gets what is dropped or pasted. Other tabs and pages stay mounted behind it. */
export const useIsInFront = () => {
  const isTabInFront = useIsTabInFront();
  return useIsFocused() && isTabInFront;
};
