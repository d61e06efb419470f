import { Text } from '#/components/Text';

/** Says to screen readers what others see by the look of the words that follow. */
export const SpokenMark = ({ children }: { children: string }) => <Text className="sr-only">{` ${children} `}</Text>;

/** Browsers read the words themselves. */
export const spokenAs = (_: string) => ({});
