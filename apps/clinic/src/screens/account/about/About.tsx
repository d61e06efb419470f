/*
 * Shows the app's version and build, links to the legal texts and the switch for usage data. The
 * version row doubles as a hidden control: its presses go to a counter that can enable the
 * developers' options. The addresses of the legal texts come from a hook, while version and build
 * are constants of the running app.
 */
import FileText from 'lucide-react-native/icons/file-text';
import Hash from 'lucide-react-native/icons/hash';
import Shield from 'lucide-react-native/icons/shield';
import Tag from 'lucide-react-native/icons/tag';
import UserX from 'lucide-react-native/icons/user-x';
import { Pressable, View } from 'react-native';
import type { IconComponent } from '#/components/Icon';
import { IconTile } from '#/components/IconTile';
import { SvgSymbol } from '#/components/icons/SvgSymbol';
import { ExternalLink } from '#/components/links/ExternalLink';
import { ExternalLinkIndicator } from '#/components/links/ExternalLinkIndicator';
import { ListDetailItem } from '#/components/lists/ListDetailItem';
import { RowGroup } from '#/components/RowGroup';
import { SettingsPage } from '#/components/SettingsPage';
import { Text } from '#/components/Text';
import { identity } from '#/device/identity';
import { useLegalUrls } from '#/library/links/useLegalUrls';
import { AnalyticsSwitch } from './AnalyticsSwitch';
import { useDeveloperPresses } from './useDeveloperPresses';

/**
 * The build gets a row of its own only if it differs from the version, so the same text isn't
 * shown twice.
 */
const { version, build } = identity;

/** The version, the legal texts, and whether usage data may be collected. */
export function About() {
  const { privacyUrl, termsUrl, deleteAccountUrl } = useLegalUrls();
  // The count lives in a ref of this screen, so it starts at 0 again when the screen is mounted
  // anew. The seventh press has the effect; later ones do nothing. The row has a `tabIndex` of -1,
  // which keeps this control out of the keyboard order.
  const press = useDeveloperPresses();
  return (
    <SettingsPage
      title="حول التطبيق"
      banner={{ picture: <BrandPicture />, text: 'كورفيلان لإدارة عيادات الأسنان' }}
      className="gap-5 px-4 pb-10"
    >
      <RowGroup title="الإصدار">
        <Pressable tabIndex={-1} onPress={press} testID="app-version">
          <ListDetailItem media={<IconTile icon={Tag} />} main="رقم الإصدار" sub={version} />
        </Pressable>
        {build !== version && <ListDetailItem media={<IconTile icon={Hash} />} main="رقم البناء" sub={build} />}
      </RowGroup>
      <RowGroup title="الشروط والخصوصيّة">
        <LegalLink icon={Shield} title="سياسة الخصوصية" url={privacyUrl} />
        <LegalLink icon={FileText} title="شروط الاستخدام" url={termsUrl} />
        <LegalLink icon={UserX} title="حذف الحساب وبياناته" url={deleteAccountUrl} />
        <AnalyticsSwitch />
      </RowGroup>
    </SettingsPage>
  );
}

/**
 * The symbol fills its box, so its size is set by the box alone.
 */
const BrandPicture = () => (
  <View className="size-11">
    <SvgSymbol width="100%" height="100%" />
  </View>
);

const LegalLink = ({ icon, title, url }: { icon: IconComponent; title: string; url: string }) => (
  <ExternalLink
    href={url}
    className="min-h-14 flex-row items-center gap-3 px-4 py-2 active:bg-background-200 web:hover:bg-background-100 web:focus-visible:-outline-offset-2"
  >
    <IconTile icon={icon} />
    <Text className="flex-1 font-medium">{title}</Text>
    <ExternalLinkIndicator />
  </ExternalLink>
);
