import { Text } from '#/components/Text';

/** Tells screen readers what the style of the following words shows to others. */
export const SpokenMark = ({ children }: { children: string }) => <Text className="sr-only">{` ${children} `}</Text>;

/** Nothing: in browsers, screen readers read the text itself, with its marks. */
export const spokenAs = (_: string) => ({});
