/*
 * Lists the console's sections as links, grouped under headings, and leaves out those that the
 * operator has no permission for. The page itself opens with any platform permission, and the
 * filter then decides on each section. Order comes from the section table and isn't changed here.
 */
import { ANY_PLATFORM_PERMISSION } from '@quorvelane/domain/platformPermissions';
import { ScrollView, View } from 'react-native';
import { Icon } from '#/components/Icon';
import { ListDetailItem } from '#/components/lists/ListDetailItem';
import { usePlatformCan } from '#/library/permissions/platformPermissionChecker';
import { ClinicSectionHeader } from '../frame/ClinicSectionHeader';
import { SuperadminScreen } from '../frame/SuperadminScreen';
import { consoleSections } from './consoleSections';

/** The console's first page: the sections that this operator may see. */
export function SuperadminStart() {
  const can = usePlatformCan();
  // Sections are filtered first and empty groups dropped after, or a heading would stand above
  // nothing. An operator who may only read `admins` gets one group with one row. The table itself
  // isn't modified, as `filter` and `map` build new arrays.
  const groups = consoleSections
    .map(({ title, sections }) => ({ title, sections: sections.filter(({ permission }) => can(permission)) }))
    .filter(({ sections }) => sections.length > 0);
  // Row shading starts anew in each group, since `index` counts the visible sections of that
  // group: its first row is even, whatever was hidden before it.
  return (
    <SuperadminScreen
      title="إدارة المنصّة"
      back={{ href: '/settings', title: 'الإعدادات' }}
      allowed={can(ANY_PLATFORM_PERMISSION)}
    >
      <ScrollView contentContainerClassName="pb-10">
        {groups.map(({ title, sections }) => (
          <View key={title} role="group" aria-label={title}>
            <ClinicSectionHeader title={title} />
            {sections.map(({ href, title: name, text, icon }, index) => (
              <ListDetailItem
                key={href}
                variant={index % 2 ? 'odd' : 'even'}
                media={<Icon as={icon} className="size-5 text-typography-600" />}
                main={name}
                sub={text}
                href={href}
                push
                navigates
                testID={`console-section-${href.split('/').at(-1)}`}
              />
            ))}
          </View>
        ))}
      </ScrollView>
    </SuperadminScreen>
  );
}
