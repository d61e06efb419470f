/*
 * Shows two striped lists on one settings page, a default wallet for each viewed currency and the
 * wallets from useCustomWallets, behind a gate that redirects to /settings when it is closed.
 * Adding and editing share one form state, while renaming a default wallet has its own state that
 * holds the currency. Both layers are rendered beside the page rather than in its rows, and the
 * rows only set the state that opens them. The permission to add and the kind of screen together
 * decide whether adding starts from the header, from a floating button or not at all.
 */
import { Redirect } from 'expo-router';
import Plus from 'lucide-react-native/icons/plus';
import { useState } from 'react';
import { View } from 'react-native';
import { ButtonIcon, ButtonText } from '#/components/Button';
import { FabPlaceholder } from '#/components/floating/FabPlaceholder';
import { FabProvider } from '#/components/floating/FabProvider';
import { FabSlot } from '#/components/floating/FabSlot';
import { BottomSheetFab } from '#/components/floating/MultipleFab';
import { Icon } from '#/components/Icon';
import { ListDetailItem } from '#/components/lists/ListDetailItem';
import { NoRows } from '#/components/lists/NoRows';
import { ShortList } from '#/components/lists/ShortList';
import { NonIdealState, stateIcon } from '#/components/NonIdealState';
import { ProtectedButton } from '#/components/permissions/ProtectedButton';
import { SectionHeader } from '#/components/SectionHeader';
import { SettingsPage } from '#/components/SettingsPage';
import { useIsTouch } from '#/components/viewport';
import { useCan } from '#/library/permissions/useCan';
import { useViewCurrencies } from '#/records/money/rates/convertedTotals/viewCurrencies';
import { RenameWalletLayer } from '#/records/money/wallets/RenameWalletLayer';
import { type CustomWallet, useCustomWallets } from '#/records/money/wallets/useCustomWallets';
import { useWalletLabel } from '#/records/money/wallets/useWalletLabel';
import { useWalletsSettingsEnabled } from '#/records/money/wallets/walletGates';
import { EditButton } from '../EditButton';
import { CustomWalletItem } from './CustomWalletItem';
import { WalletFormLayer } from './WalletFormLayer';
import { WALLET_ICON } from './walletKinds';

const TITLE = 'المحافظ';
const ADD = 'إضافة محفظة';
/**
 * Built once for the module, so NoRows and NoWallets get the same icon instead of one made on each
 * render.
 */
const walletIcon = stateIcon(WALLET_ICON);
/**
 * Counts from zero in each list, so index 0 is 'even', index 1 is 'odd', and both lists begin with
 * an even row.
 */
const variantOf = (index: number) => (index % 2 === 0 ? 'even' : 'odd');

/** The clinic's wallets: the default wallet of each currency, and those that the clinic added. */
export function WalletsSettingsScreen() {
  // The gate stays outside Wallets, so none of the hooks that load wallets and currencies run
  // before the redirect.
  const isEnabled = useWalletsSettingsEnabled();
  if (!isEnabled) return <Redirect href="/settings" />;
  return (
    <FabProvider>
      <Wallets />
    </FabProvider>
  );
}

function Wallets() {
  const currencies = useViewCurrencies();
  const { wallets, isLoading, error, refresh } = useCustomWallets();
  // Governs the floating button and the text of the empty state. The header button gets the same
  // ability and handles it by itself.
  const { ok: canAdd } = useCan({ on: 'wallets', action: 'add' });
  const isTouch = useIsTouch();
  // A null `editing` means a new wallet. Closing flips only isOpen, so the form layer keeps the
  // wallet it was showing until the next opening replaces it.
  const [form, setForm] = useState<{ isOpen: boolean; editing: CustomWallet | null }>({ isOpen: false, editing: null });
  // Undefined until the first rename, so the layer isn't mounted before that. Closing keeps the
  // currency and flips isOpen, and the layer's key is the currency, so picking another one mounts
  // a fresh layer that carries over no typed name.
  const [renaming, setRenaming] = useState<{ isOpen: boolean; currency: string }>();
  const { defaultWalletName } = useWalletLabel();

  const add = () => setForm({ isOpen: true, editing: null });
  // Puts archived wallets last and otherwise keeps the order that the hook gave: A (archived), B,
  // C (archived), D becomes B, D, A, C. The stripes follow this joined order.
  const listed = [
    ...wallets.filter((wallet) => !wallet.archived_at),
    ...wallets.filter((wallet) => wallet.archived_at),
  ];
  // The sticky indices 0 and 2 are the positions of the two headings among the page's children, so
  // a child added before either of them must shift these numbers. The empty state looks at
  // `wallets`, archived ones included, so a clinic whose wallets are all archived sees its list
  // and not the invitation to add one.
  return (
    <View className="flex-1">
      <SettingsPage
        title={TITLE}
        headerRight={() =>
          !isTouch && (
            <ProtectedButton size="sm" ability={{ on: 'wallets', action: 'add' }} onPress={add} testID="add-wallet">
              <ButtonIcon as={Plus} />
              <ButtonText>{ADD}</ButtonText>
            </ProtectedButton>
          )
        }
        stickyHeaderIndices={[0, 2]}
      >
        <Heading title="المحافظ الافتراضية" />
        <ShortList>
          {currencies.map((currency, index) => (
            <DefaultWalletItem
              key={currency}
              currency={currency}
              variant={variantOf(index)}
              onRename={() => setRenaming({ isOpen: true, currency })}
            />
          ))}
        </ShortList>
        <Heading title="المحافظ المخصّصة" />
        <ShortList>
          {listed.map((wallet, index) => (
            <CustomWalletItem
              key={wallet.id}
              wallet={wallet}
              variant={variantOf(index)}
              onEdit={() => setForm({ isOpen: true, editing: wallet })}
            />
          ))}
        </ShortList>
        {!isLoading && wallets.length === 0 && (
          <NoRows
            variant="compact"
            name="المحافظ"
            icon={walletIcon}
            list={{ isLoading, error, reload: refresh }}
            isFiltered={false}
            onClearFilters={() => {}}
          >
            <NoWallets canAdd={canAdd} onAdd={canAdd && !isTouch ? add : undefined} />
          </NoRows>
        )}
        <FabPlaceholder />
      </SettingsPage>
      {isTouch && canAdd && (
        <BottomSheetFab icon={Plus} label={ADD} placement="bottom left" onPress={add} testID="add-wallet" />
      )}
      <FabSlot />
      <WalletFormLayer {...form} onClose={() => setForm({ ...form, isOpen: false })} />
      {renaming && (
        <RenameWalletLayer
          key={renaming.currency}
          wallet={{
            walletId: null,
            currency: renaming.currency,
            name: defaultWalletName(renaming.currency) ?? null,
          }}
          isOpen={renaming.isOpen}
          onClose={() => setRenaming({ ...renaming, isOpen: false })}
        />
      )}
    </View>
  );
}

/**
 * The background keeps rows from showing through the heading while it sticks to the top.
 */
const Heading = ({ title }: { title: string }) => <SectionHeader title={title} className="bg-background-0" />;

type DefaultProps = { currency: string; variant: 'odd' | 'even'; onRename: () => void };

function DefaultWalletItem({ currency, variant, onRename }: DefaultProps) {
  const { defaultWalletLabel } = useWalletLabel();
  // Renaming a default wallet is a permission of its own, apart from 'add'. Without it the row
  // stays but has no button.
  const { ok: canRename } = useCan({ on: 'wallets', action: 'name_default' });
  return (
    <ListDetailItem
      testID={`wallet-${currency}`}
      variant={variant}
      media={<Icon as={WALLET_ICON} className="size-5 text-typography-600" />}
      main={defaultWalletLabel(currency)}
      sub="تُسجَّل فيها كل معاملة بعملتها لم تُختر لها محفظة أخرى"
      actions={canRename && <EditButton label="إعادة تسمية" onPress={onRename} testID={`rename-wallet-${currency}`} />}
    />
  );
}

/**
 * The title follows canAdd and the button follows onAdd, because the two differ on touch screens:
 * there a person who may add gets the matching title but no button, as the floating one does that
 * job.
 */
const NoWallets = ({ canAdd, onAdd }: { canAdd: boolean; onAdd?: () => void }) => (
  <NonIdealState
    variant="compact"
    icon={walletIcon}
    title={canAdd ? 'لم تُضف أيّة محافظ مخصّصة بعدُ' : 'لا محافظ مخصّصة لعرضها بعدُ'}
    subtitle="لكلّ عملة محفظة تُحفظ فيها المعاملات بشكل افتراضي. في حال احتجت لمزيد من الدقة والتنظيم، يمكنك إنشاء محافظ لتتبّع حركة المبالغ، مثل محفظة خاصّة بالحوالات الإلكترونيّة أو البنكيّة"
    action={onAdd && { label: ADD, icon: Plus, onPress: onAdd }}
  />
);
