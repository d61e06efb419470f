import File from 'lucide-react-native/icons/file-text';
import { useState } from 'react';
import { Pressable, View } from 'react-native';
import { Icon } from '#/components/Icon';
import { PlainImage } from '#/components/plain/PlainImage';
import { PlainText } from '#/components/plain/PlainText';
import { Text } from '#/components/Text';
import { links } from '#/device/links';
import { formatBytes } from '#/library/files/formatBytes';
import { useLocale } from '#/library/locale/LocaleProvider';
import { createLogger } from '#/library/logging/createLogger';
import type { SupportAttachment } from '#/library/support/rows/supportRows';
import { useSupportBaseUrl } from '#/library/support/session/useSupportBaseUrl';
import { mergeClasses } from '#/utils/mergeClasses';

const logger = createLogger('support.attachments');

const open = async (address: string) => {
  try {
    await links.open(address);
  } catch (error) {
    logger.warn('Could not open a support attachment', error);
  }
};

/**
 * The first address of each picture, by its path. A helpdesk may sign addresses anew in every answer, and devices cache
 * pictures by their whole address: they would download all of them again.
 */
const firstAddresses = new Map<string, string>();

const firstAddressOf = (address: string) => {
  const key = `support:${address.split('?', 1)[0]}`;
  const first = firstAddresses.get(key) ?? address;
  firstAddresses.set(key, first);
  return first;
};

function Picture({ address, className }: { address: string; className: string }) {
  const [uri, setUri] = useState<string | null>(() => firstAddressOf(address));
  // The first address's signature may have expired. If the latest address fails too, there is no picture.
  const tryLatest = () => setUri(uri === address ? null : address);
  return uri && <PlainImage uri={uri} className={className} onError={tryLatest} />;
}

const filled = 'absolute inset-0 h-full w-full';

type Props = { attachments: readonly SupportAttachment[]; isMine: boolean };

/** A message's attachments. Their addresses are known only with a session at the helpdesk; without one, none show. */
export function SupportAttachments({ attachments, isMine }: Props) {
  const baseUrl = useSupportBaseUrl();
  const { locale } = useLocale();
  if (baseUrl === null) return null;
  return (
    <View className="gap-2">
      {attachments.map(({ path, name, content_type, size, thumbnail_path }) => {
        const address = `${baseUrl}${path}`;
        const press = { role: 'link', onPress: () => open(address) } as const;
        return content_type.startsWith('image/') ? (
          <Pressable
            key={path}
            {...press}
            aria-label={name}
            className="h-40 w-55 max-w-full overflow-hidden rounded-[12px] bg-background-200"
          >
            {/* The picture covers the name, which stays visible if none can be loaded. */}
            <Text numberOfLines={2} className="m-auto px-3 text-center text-typography-500 text-xs">
              {name}
            </Text>
            {thumbnail_path && <Picture address={`${baseUrl}${thumbnail_path}`} className={filled} />}
            <Picture address={address} className={filled} />
          </Pressable>
        ) : (
          <Pressable key={path} {...press} className="min-h-11 flex-row items-center gap-2">
            <Icon as={File} className={mergeClasses('size-6', isMine ? 'text-typography-0' : 'text-typography-600')} />
            <View className="min-w-0 shrink">
              <PlainText
                lines={1}
                className={mergeClasses(
                  'font-sans text-sm underline',
                  isMine ? 'text-typography-0' : 'text-primary-600',
                )}
              >
                {name}
              </PlainText>
              <Text className={mergeClasses('text-xs', isMine ? 'text-typography-0/80' : 'text-typography-500')}>
                {formatBytes(size, locale)}
              </Text>
            </View>
          </Pressable>
        );
      })}
    </View>
  );
}
