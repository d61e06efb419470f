/*
 * Shows the notes on new features in a layer, and records which were read and whether the layer
 * was closed. `useWhatsNew` supplies the notes and the writes, while the open state is shared
 * through `whatsNewState`, so that the menu and `useAutoOpenWhatsNew` can both open it. Once the
 * layer is open and the notes are read from the database, it begins at the first unread page,
 * tracks the opening and marks each page shown as viewed.
 */
import { useValue } from '@legendapp/state/react';
import ChevronLeft from 'lucide-react-native/icons/chevron-left';
import ChevronRight from 'lucide-react-native/icons/chevron-right';
import { useEffect, useEffectEvent, useState } from 'react';
import { View } from 'react-native';
import { Button, ButtonIcon, ButtonText } from '#/components/Button';
import { ResponsiveLayer } from '#/components/layers/ResponsiveLayer';
import { Spinner } from '#/components/Spinner';
import { Text } from '#/components/Text';
import { PageDots } from '#/components/tabs/PageDots';
import { TabPages } from '#/components/tabs/TabPages';
import { useTracking } from '#/library/tracking/useTracking';
import { countUnviewed, initialPageIndex } from './selectWhatsNewItems';
import { useAutoOpenWhatsNew } from './useAutoOpenWhatsNew';
import { usePageKeys } from './usePageKeys';
import { useWhatsNew } from './useWhatsNew';
import { WhatsNewPage } from './WhatsNewPage';
import { closeWhatsNew, isWhatsNewOpen$, wasWhatsNewAutoOpened$ } from './whatsNewState';

/** The notes on new features, one page each. */
export default function WhatsNewLayer() {
  const isOpen = useValue(isWhatsNewOpen$);
  const { entries, isRead, isDismissed, shouldAutoOpen, markViewed, dismissIntrusiveAutoOpen } = useWhatsNew();
  const { trackEvent } = useTracking();
  useAutoOpenWhatsNew(shouldAutoOpen);
  // Closed on unmount: the next user who signs in has not opened it.
  useEffect(() => closeWhatsNew, []);

  const [chosenPage, setPage] = useState(0);
  const [hasMoved, setHasMoved] = useState(false);
  /** Whether it is open at the first unread page, which is known once the notes are read. */
  const [isBegun, setIsBegun] = useState(false);
  // Setting state while rendering makes React render again at once, so the former page is never
  // painted. The page is chosen only at the start: notes marked as read later don't move the user.
  if (isBegun !== (isOpen && isRead)) {
    setIsBegun(!isBegun);
    if (!isBegun) {
      setPage(initialPageIndex(entries));
      setHasMoved(false);
    }
  }

  const last = Math.max(0, entries.length - 1);
  // The list can shrink while the layer is open: if page 2 was chosen and two notes remain, page 1
  // is shown.
  const page = Math.min(chosenPage, last);
  const goTo = (index: number) => {
    setPage(index);
    setHasMoved(true);
  };
  // At either end there is no entry to step to, so the key does nothing.
  usePageKeys(isBegun, (step) => entries[page + step] && goTo(page + step));

  // An effect event sees the current entries without making the effect run again when they change.
  const trackOpening = useEffectEvent(() =>
    trackEvent('whats_new:opened', {
      source: wasWhatsNewAutoOpened$.peek() ? 'auto' : 'profile_menu',
      unseenCount: countUnviewed(entries),
    }),
  );
  useEffect(() => {
    if (isBegun) trackOpening();
  }, [isBegun]);

  const shown = entries[page];
  // Undefined until the layer has begun, so a page left over from the last opening isn't marked.
  // Being a string, it doesn't set off the effect again when the entries are merely rebuilt.
  const unseenId = isBegun && shown && !shown.isViewed ? shown.tipId : undefined;
  const see = useEffectEvent(markViewed);
  useEffect(() => {
    if (unseenId) see(unseenId);
  }, [unseenId]);

  const close = () => {
    // An opening from the menu must leave the stored dismissals as they are.
    if (wasWhatsNewAutoOpened$.peek()) dismissIntrusiveAutoOpen();
    closeWhatsNew();
  };
  const finish = () => {
    // Pages can be skipped with the dots, so the last button also marks those never shown.
    for (const { tipId, isViewed } of entries) if (!isViewed) markViewed(tipId);
    close();
  };

  // It was open on two devices, and the user has closed it on the other one.
  const isClosedElsewhere = isBegun && isDismissed && !hasMoved;
  useEffect(() => {
    // When opened from the menu, the notes may have been dismissed long ago, so only an automatic
    // opening is closed here.
    if (isClosedElsewhere && wasWhatsNewAutoOpened$.peek()) closeWhatsNew();
  }, [isClosedElsewhere]);

  return (
    <ResponsiveLayer
      isOpen={isOpen}
      onClose={close}
      title="ما الجديد؟"
      size="xl"
      testID="whats-new"
      footer={
        shown && (
          <>
            <Button
              variant="outline"
              className="min-w-28"
              isDisabled={page === 0}
              onPress={() => goTo(page - 1)}
              testID="whats-new-back"
            >
              <ButtonIcon as={ChevronRight} />
              <ButtonText>السابق</ButtonText>
            </Button>
            <View className="flex-1" />
            <Button
              className="min-w-28"
              onPress={page === last ? finish : () => goTo(page + 1)}
              testID={page === last ? 'whats-new-done' : 'whats-new-next'}
            >
              <ButtonText>{page === last ? 'تمّ' : 'التالي'}</ButtonText>
              {page !== last && <ButtonIcon as={ChevronLeft} />}
            </Button>
          </>
        )
      }
    >
      {entries.length > 0 && (
        <View className="gap-3">
          <TabPages
            keys={entries.map(({ tipId }) => tipId)}
            index={page}
            onTurn={goTo}
            isLocked={false}
            isQuick
            isFitted
          >
            {(place) => entries[place] && <WhatsNewPage entry={entries[place]} />}
          </TabPages>
          <PageDots count={entries.length} currentIndex={page} onSelect={goTo} />
        </View>
      )}
      {!isRead && <Spinner />}
      {isRead && entries.length === 0 && <Text className="text-typography-600">لا جديد الآن.</Text>}
    </ResponsiveLayer>
  );
}
