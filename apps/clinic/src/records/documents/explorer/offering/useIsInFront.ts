import { useIsFocused } from 'expo-router';
import { useIsTabInFront } from '#/components/tabs/tabInFront';

/** Whether what is dropped or pasted is meant for the tab around it: others stay drawn behind it. */
export const useIsInFront = () => {
  const isTabInFront = useIsTabInFront();
  return useIsFocused() && isTabInFront;
};
