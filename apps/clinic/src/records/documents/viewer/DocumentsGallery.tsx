/*
 * Shows documents as full-screen pages that are turned by keys, drags, buttons or thumbnails. All
 * of these end in `show`, and the index that `useShownDocument` returns then selects the page; an
 * index below zero means closed. Zooming takes another path: commands go out through a control
 * shared by context, and the viewer's answer comes back as `keyState`, which decides what the keys
 * do and whether pages are locked. The outer component holds this state, and `Gallery` draws it.
 */
import ChevronLeft from 'lucide-react-native/icons/chevron-left';
import ChevronRight from 'lucide-react-native/icons/chevron-right';
import { useCallback, useDeferredValue, useMemo, useRef, useState } from 'react';
import { useWindowDimensions, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { DarkSurface } from '#/components/DarkSurface';
import { Modal } from '#/components/layers/Modal';
import { TabPages } from '#/components/tabs/TabPages';
import { useIsLow, useViewport, ViewportProvider } from '#/components/viewport';
import type { KeyPress } from '#/device/keyboard';
import { resolveViewerKind } from '#/library/files/resolveViewerKind';
import { useLocale } from '#/library/locale/LocaleProvider';
import type { ExplorerDocument } from '../ExplorerDocument';
import { DocumentPage } from './DocumentPage';
import { keyAction } from './galleryKeys';
import { pageTurn } from './pageTurn';
import { ThumbnailList } from './ThumbnailList';
import { Toolbar } from './Toolbar';
import { useShownDocument } from './useShownDocument';
import { useViewedDocument } from './useViewedDocument';
import { ViewerButton } from './ViewerButton';
import type { DocumentsGalleryProps, OnPageDrag } from './ViewerProps';
import {
  createGalleryControl,
  type GalleryCommand,
  GalleryControlProvider,
  IDLE_KEY_STATE,
} from './zoom/galleryControl';

/**
 * A patient's documents one by one, over everything else and dark in both themes.
 *
 *     <DocumentsGallery documents={ordered} documentId={documentId} onChange={setDocumentId} onDownload={download} />
 */
export function DocumentsGallery({ documents, documentId, onChange, onDownload }: DocumentsGalleryProps) {
  const { ids, index, show } = useShownDocument({ documents, documentId, onChange });
  useViewedDocument(documents[index]);
  // Set through the control and not here. It is read twice: by `keyAction`, and as the lock that
  // stops pages from turning under a zoomed picture.
  const [keyState, setKeyState] = useState(IDLE_KEY_STATE);
  // The initialiser runs once, so the control stays the same for as long as the gallery is
  // mounted.
  const [control] = useState(() => createGalleryControl(setKeyState));
  const isRtl = useLocale().direction === 'rtl';
  const { width, height } = useWindowDimensions();
  const close = () => show(null);

  // Lets `turnTo` and `turn` read the current list without depending on it, so they stay the same
  // while pages turn and the memoised pages aren't rendered again on their account.
  const latest = useRef({ ids, index });
  latest.current = { ids, index };
  const turnTo = useCallback(
    (place: number) => {
      // A place outside the list gives undefined and is ignored. On the first page `turn(-1)`
      // looks up place -1, so callers needn't check the ends.
      const id = latest.current.ids[place];
      if (id !== undefined) show(id);
    },
    [show],
  );
  const turn = useCallback((by: number) => turnTo(latest.current.index + by), [turnTo]);

  // A key without an action keeps its normal effect. Page and end actions are handled here, and
  // all others are sent on to the control for the shown viewer.
  const press = (key: KeyPress) => {
    const action = keyAction(key, keyState, isRtl);
    if (!action) return;
    key.preventDefault();
    if (action.type === 'page') turn(action.by);
    else if (action.type === 'end') turnTo(action.at === 'first' ? 0 : ids.length - 1);
    else control.send(action);
  };

  // The last document stays in sight while the closed gallery fades out.
  const last = useRef<{ documents: readonly ExplorerDocument[]; index: number }>(undefined);
  // List and index are stored together, because the index fits only the list it was found in:
  // after the last document is deleted, the new list is empty while the old pair can still be
  // drawn.
  if (index >= 0) last.current = { documents, index };

  return (
    <Modal
      isOpen={index >= 0}
      onClose={close}
      title="عرض الوثائق"
      placement="full"
      testID="documents-gallery"
      onKeyDown={press}
    >
      {last.current && (
        <GalleryControlProvider value={control}>
          {/* The gallery fills the window, also when it was opened in a narrower panel. */}
          <ViewportProvider width={width} height={height}>
            <Gallery
              {...last.current}
              isLocked={keyState.handlesHorizontal}
              isRtl={isRtl}
              onTurnTo={turnTo}
              onTurn={turn}
              onZoom={control.send}
              onClose={close}
              onDownload={onDownload}
            />
          </ViewportProvider>
        </GalleryControlProvider>
      )}
    </Modal>
  );
}

/**
 * What the outer component hands down; `documents` and `index` may be the remembered pair of a
 * gallery that is closing.
 */
type GalleryProps = Pick<DocumentsGalleryProps, 'documents' | 'onDownload'> & {
  index: number;
  /** Whether the shown picture is zoomed: a finger then moves it, and turns no page. */
  isLocked: boolean;
  isRtl: boolean;
  /**
   * Takes a place in the list, whereas `onTurn` takes a signed distance: 1 is the next document
   * and -1 the previous one, in either reading direction.
   */
  onTurnTo: (index: number) => void;
  onTurn: (by: number) => void;
  onZoom: (command: GalleryCommand) => void;
  onClose: () => void;
};

/**
 * `index` moves at once, while `settled` may lag behind it. Going from page 3 to 4, page 4 is
 * ready because it is within 1 of the settled 3; page 5 is prepared only when `settled` reaches 4.
 * The active viewer and the thumbnails wait for `settled` as well, so quick turning isn't held up
 * by them.
 */
function Gallery({ documents, index, isLocked, isRtl, onTurnTo, onTurn, onZoom, onClose, onDownload }: GalleryProps) {
  const { top, bottom, left, right } = useSafeAreaInsets();
  // The window's width, from the `ViewportProvider` above; `pageTurn` gets it to judge a drag by.
  const { width } = useViewport();
  const isLow = useIsLow();
  // The next page is rendered already: it is shown at once, and all that depends on `settled` follows.
  const settled = useDeferredValue(index);
  // The documents' ids serve as the keys of the pages, so a page keeps its identity when a
  // document before it is deleted.
  const keys = useMemo(() => documents.map(({ id }) => id), [documents]);
  // The phase is not used: distance, speed, width and direction give the number of pages to turn,
  // and `onTurn` drops a result that leads past either end.
  const dragPage = useCallback<OnPageDrag>(
    (_phase, translationX, velocityX) => onTurn(pageTurn(translationX, velocityX, width, isRtl)),
    [onTurn, width, isRtl],
  );
  const document = documents[index];
  // Stands below all hooks, since React needs the same hooks in the same order at each render.
  if (!document) return null;
  return (
    <DarkSurface className="h-full w-full bg-black">
      <View className="flex-1" style={{ marginLeft: left, marginRight: right }}>
        <Toolbar
          document={document}
          showZoom={resolveViewerKind(document.mime_type, document.name) === 'image'}
          onZoom={onZoom}
          onDownload={() => onDownload(document)}
          onClose={onClose}
          topInset={top}
        />
        <TabPages
          keys={keys}
          index={index}
          onTurn={onTurnTo}
          isLocked={isLocked}
          isQuick
          isPrepared={(place) => Math.abs(place - settled) <= 1}
        >
          {(place) =>
            documents[place] && (
              <DocumentPage
                document={documents[place]}
                active={place === settled}
                onPageDrag={dragPage}
                onDownload={onDownload}
              />
            )
          }
        </TabPages>
        {!isLow && (
          <ThumbnailList
            documents={documents}
            currentIndex={settled}
            onThumbnailPress={onTurnTo}
            bottomInset={bottom}
          />
        )}
        {index > 0 && (
          <View testID="viewer-previous-wrapper" className="absolute start-4 top-1/2 -mt-6 md:start-5">
            <ViewerButton
              icon={isRtl ? ChevronRight : ChevronLeft}
              label="السابق"
              look="page"
              testID="viewer-previous"
              onPress={() => onTurn(-1)}
            />
          </View>
        )}
        {index < documents.length - 1 && (
          <View testID="viewer-next-wrapper" className="absolute end-4 top-1/2 -mt-6 md:end-5">
            <ViewerButton
              icon={isRtl ? ChevronLeft : ChevronRight}
              label="التالي"
              look="page"
              testID="viewer-next"
              onPress={() => onTurn(1)}
            />
          </View>
        )}
      </View>
    </DarkSurface>
  );
}
