import type { ReactNode } from 'react';
import type { TextProps } from 'react-native';
import { mergeClasses } from '#/utils/mergeClasses';
import { PlainView } from '../plain/PlainView';
import { Text } from '../Text';

export const SENSITIVE_ATTRIBUTE = 'data-sensitive';
/** Reserved for marking photos and documents; not in use yet. */
export const SENSITIVE_MEDIA_ATTRIBUTE = 'data-sensitive-media';

/** Attributes that mark a text as personal data, so that tools that must not show it can find it. */
export const useSensitiveText = ({ replacementText }: { replacementText?: string } = {}) => ({
  [SENSITIVE_ATTRIBUTE]: true,
  [`${SENSITIVE_ATTRIBUTE}-replacement-text`]: replacementText,
  // In browsers, `dataSet` becomes these `data-` attributes.
  dataSet: { sensitive: true, sensitiveReplacementText: replacementText },
});

/**
 * Any personal text: names, phone numbers, notes, amounts.
 *
 *     <SensitiveText replacementText="****123">{phone}</SensitiveText>
 */
export function SensitiveText({ replacementText, ...props }: TextProps & { replacementText?: string }) {
  return <Text {...props} {...useSensitiveText({ replacementText })} />;
}

/** Says in the code that composite content is personal data. What is rendered gets no mark from it. */
export const SensitiveArea = ({ children }: { children: ReactNode }) => children;

type MediaProps = { children?: ReactNode; className?: string; testID?: string };

/** A personal picture, such as an avatar or the preview of a document, clipped to its box. */
export const SensitiveMedia = ({ className, ...props }: MediaProps) => (
  <PlainView className={mergeClasses('h-full w-full overflow-hidden', className)} {...props} />
);
