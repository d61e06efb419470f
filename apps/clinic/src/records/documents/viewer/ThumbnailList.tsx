/*
 * Draws a strip of thumbnails in which the current document is kept in the middle. The parent owns
 * `currentIndex`: a press reports the index of its thumbnail, and the strip moves once the parent
 * passes a new one. Every cell has the same width, so the list can work out positions without
 * measuring.
 */
import type { LegendListRef } from '@legendapp/list/react-native';
import { memo, useCallback, useLayoutEffect, useRef } from 'react';
import { Pressable, View } from 'react-native';
import { LegendList } from '#/components/lists/LegendList';
import { useIsTouch } from '#/components/viewport';
import { documentDisplayName } from '#/library/files/documentNames';
import { mergeClasses } from '#/utils/mergeClasses';
import type { ExplorerDocument } from '../ExplorerDocument';
import { DocumentThumbnail } from '../thumbnails/DocumentThumbnail';

const SIZE = 60;
/**
 * The 60 of the picture and 8 of space, 4 on either side, since the picture is centred in its
 * cell. The cell, the list's fixed item size and the width of the strip all rely on this number,
 * so they stay in step.
 */
const PITCH = 68;
/** The space before the first thumbnail and after the last. */
const MARGIN = 12;

type Props = {
  documents: readonly ExplorerDocument[];
  currentIndex: number;
  onThumbnailPress: (index: number) => void;
  /**
   * Added to the 12 of padding below the strip: an inset of 34 gives 46.
   */
  bottomInset: number;
};

/** All documents in a row, the shown one in its middle. */
export function ThumbnailList({ documents, currentIndex, onThumbnailPress, bottomInset }: Props) {
  const list = useRef<LegendListRef>(null);
  const isTouch = useIsTouch();
  const { length } = documents;
  // A layout effect, so that the strip is moved before the browser paints. It also runs when the
  // number of documents changes, since that shifts the middle.
  useLayoutEffect(() => {
    // The index can be past the end for a moment when documents go away; there is nothing to
    // scroll to then.
    if (currentIndex < length) list.current?.scrollToIndex({ index: currentIndex, viewPosition: 0.5, animated: false });
  }, [currentIndex, length]);
  // Gets a new identity when `currentIndex` changes. It is also passed as `extraData`, which tells
  // the list to draw its rows again though `documents` is the same.
  const renderItem = useCallback(
    ({ item, index }: { item: ExplorerDocument; index: number }) => (
      <Thumbnail document={item} index={index} isCurrent={index === currentIndex} onPress={onThumbnailPress} />
    ),
    [currentIndex, onThumbnailPress],
  );
  // The strip is as wide as its content: 3 documents take 3 × 68 + 2 × 12 = 228 and stand centred.
  // `max-w-full` caps it at the screen, and from there on it scrolls.
  return (
    <View className="items-center bg-black/80 pt-3" style={{ paddingBottom: 12 + bottomInset }}>
      <View className="max-w-full" style={{ width: length * PITCH + 2 * MARGIN, height: SIZE }}>
        <LegendList
          ref={list}
          horizontal
          rtl
          data={documents}
          extraData={renderItem}
          keyExtractor={(document) => document.id}
          renderItem={renderItem}
          getFixedItemSize={() => PITCH}
          initialScrollIndex={{ index: currentIndex, viewPosition: 0.5 }}
          showsHorizontalScrollIndicator={!isTouch}
          contentContainerStyle={{ paddingHorizontal: MARGIN }}
          style={{ height: SIZE }}
        />
      </View>
    </View>
  );
}

type ThumbnailProps = {
  document: ExplorerDocument;
  index: number;
  isCurrent: boolean;
  onPress: (index: number) => void;
};

/**
 * Takes the index and a shared `onPress`, so its props stay equal while the selection moves
 * elsewhere. If the parent keeps `onThumbnailPress` stable, a step redraws two of the mounted
 * thumbnails: the old current one and the new one.
 */
const Thumbnail = memo(({ document, index, isCurrent, onPress }: ThumbnailProps) => (
  <View className="items-center" style={{ width: PITCH }}>
    <Pressable
      role="button"
      aria-label={documentDisplayName(document.name)}
      accessibilityState={{ selected: isCurrent }}
      aria-pressed={isCurrent}
      testID={`gallery-thumbnail-${index}`}
      onPress={() => onPress(index)}
      style={{ width: SIZE, height: SIZE }}
      className={mergeClasses(
        'items-center justify-center overflow-hidden rounded-md border-2',
        !document.thumbnail_width && 'bg-background-100',
        isCurrent ? 'border-white' : 'border-transparent opacity-60 web:hover:opacity-100',
      )}
    >
      <DocumentThumbnail document={document} iconSize="xl" />
    </Pressable>
  </View>
));
