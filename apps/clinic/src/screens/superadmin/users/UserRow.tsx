/*
 * Renders one account of a list: its name with the search term highlighted, its contacts, its
 * dates and at most one badge. Dates and activity are turned into text in the operator's locale.
 * The whole row links to the account's page, and its id also goes into the test ids to tell the
 * rows apart.
 */
import type { UserSummary } from '@quorvelane/superadmin-db/answers';
import AtSign from 'lucide-react-native/icons/at-sign';
import Ban from 'lucide-react-native/icons/ban';
import Smartphone from 'lucide-react-native/icons/smartphone';
import type { ReactNode } from 'react';
import { View } from 'react-native';
import { Badge } from '#/components/Badge';
import { SearchHighlightedText } from '#/components/HighlightedText';
import { Icon, type IconComponent } from '#/components/Icon';
import { ListDetailItem } from '#/components/lists/ListDetailItem';
import { PhoneNumber } from '#/components/phone/PhoneNumber';
import { SensitiveText } from '#/components/sensitive/SensitiveText';
import { Text } from '#/components/Text';
import { useLocale } from '#/library/locale/LocaleProvider';
import { useShortDate } from '#/library/locale/useShortDate';
import { superadminPaths } from '../frame/superadminPaths';
import { userActivity } from './userActivity';
import { userName } from './userName';

const small = 'min-w-0 shrink text-typography-500 text-xs';

/**
 * The icon keeps its size, while the text next to it can shrink, so a long address doesn't squeeze
 * the icon.
 */
const Contact = ({ icon, children }: { icon: IconComponent; children: ReactNode }) => (
  <View className="flex-row items-center gap-1.5">
    <Icon as={icon} className="size-3.5 shrink-0 text-typography-500" />
    {children}
  </View>
);

/**
 * The term may be empty, as it is when all accounts are listed rather than searched.
 */
type Props = {
  user: UserSummary;
  /** Highlighted in the name. */
  searchTerm: string;
  variant?: 'odd' | 'even';
};

/** An account in the results of a search, with its contacts, and whether it is banned or inactive. */
export function UserRow({ user, searchTerm, variant }: Props) {
  const { userId, email, phone, createdAt, lastActivityAt, isBanned } = user;
  const { locale } = useLocale();
  const shortDate = useShortDate();
  // Measured against the moment of rendering, so the text and the inactive state are renewed only
  // when the row renders again.
  const activity = userActivity(lastActivityAt, new Date(), locale);
  const created = shortDate(createdAt);
  // The ban takes precedence: an account that is both banned and inactive shows only the ban. One
  // that is neither gets no badge, and the value is then falsy.
  const badge = isBanned ? (
    <Badge tone="error" icon={Ban} testID={`user-banned-${userId}`}>
      محظور
    </Badge>
  ) : (
    activity.inactive && (
      <Badge tone="warning" testID={`user-inactive-${userId}`}>
        غير نشط
      </Badge>
    )
  );
  // The name brings its own text component, SensitiveText, so the item is told not to wrap it in
  // another. An account without a name gets a fixed phrase in its place. In the last line the
  // empty parts are removed before joining: with both parts there is one dot between them, and
  // with only the activity there is no stray dot in front of it.
  return (
    <ListDetailItem
      variant={variant}
      wrapMainWithText={false}
      main={
        <SearchHighlightedText
          text={userName(user) || 'بلا اسم'}
          searchTerm={searchTerm}
          textComponent={SensitiveText}
          className="font-medium"
        />
      }
      sub={
        <View className="gap-0.5 pt-0.5">
          {email ? (
            <Contact icon={AtSign}>
              <Text className={small}>{email}</Text>
            </Contact>
          ) : null}
          {phone ? (
            <Contact icon={Smartphone}>
              <PhoneNumber value={phone} className={small} />
            </Contact>
          ) : null}
          <Text className={small}>{[created && `أُنشئ: ${created}`, activity.text].filter(Boolean).join(' · ')}</Text>
        </View>
      }
      side={badge}
      href={superadminPaths.user(userId)}
      push
      navigates
      testID={`user-row-${userId}`}
    />
  );
}
