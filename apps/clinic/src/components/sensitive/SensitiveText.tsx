import type { ReactNode } from 'react';
import type { TextProps } from 'react-native';
import { mergeClasses } from '#/utils/mergeClasses';
import { PlainView } from '../plain/PlainView';
import { Text } from '../Text';

export const SENSITIVE_ATTRIBUTE = 'data-sensitive';
/** Kept for a later mark on photos and documents. */
export const SENSITIVE_MEDIA_ATTRIBUTE = 'data-sensitive-media';

/** Marks a text as personal, so that a layer that must not show it finds it. */
export const useSensitiveText = ({ replacementText }: { replacementText?: string } = {}) => ({
  [SENSITIVE_ATTRIBUTE]: true,
  [`${SENSITIVE_ATTRIBUTE}-replacement-text`]: replacementText,
  // The same marks as the web build writes them into its page.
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

/** Composite content that is personal as a whole. */
export const SensitiveArea = ({ children }: { children: ReactNode }) => children;

type MediaProps = { children?: ReactNode; className?: string; testID?: string };

/** A photo, a face or the preview of a document, clipped to its place. */
export const SensitiveMedia = ({ className, ...props }: MediaProps) => (
  <PlainView className={mergeClasses('h-full w-full overflow-hidden', className)} {...props} />
);
