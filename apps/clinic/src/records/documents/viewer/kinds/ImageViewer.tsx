import { useState } from 'react';
import { View } from 'react-native';
import { PlainImage } from '#/components/plain/PlainImage';
import { Spinner } from '#/components/Spinner';
import { SensitiveMedia } from '#/components/sensitive/SensitiveText';
import { Text } from '#/components/Text';
import { useIsLate } from '#/components/useIsLate';
import { isRarelyDrawn } from '../source/displayUris';
import { useFullPicture } from '../source/useFullPicture';
import { useImageSource } from '../source/useImageSource';
import type { ViewerProps } from '../ViewerProps';
import { ZoomableImage } from '../ZoomableImage';
import NoPreviewViewer from './NoPreviewViewer';
import { ViewerNonIdealState } from './ViewerNonIdealState';

/** Whether the picture at `url` was drawn, or failed. */
type Drawing = { url: string; isDrawn: boolean };

/**
 * A photo or an X-ray, which can be zoomed. Its thumbnail is shown until it is drawn, and the file itself in place of a
 * smaller copy as soon as somebody enlarges it.
 */
export default function ImageViewer(props: ViewerProps) {
  const { document, active, onPageDrag } = props;
  const { status, url, placeholder, errorKind, retry, replace } = useImageSource(document, active);
  const [last, setLast] = useState<Drawing>();
  const drawing = last?.url === url ? last : undefined;
  const hasFailed = drawing?.isDrawn === false;
  /** Whether the thumbnail is all that can be shown now. */
  const isSmall = status === 'ready' && Boolean(placeholder) && (hasFailed || url === placeholder);
  const [isZoomed, setIsZoomed] = useState(false);
  const full = useFullPicture(document, active && isZoomed);
  const [lastFull, setLastFull] = useState<Drawing>();
  const fullDrawing = lastFull?.url === full.url ? lastFull : undefined;
  /** Whether somebody looks closer than the picture is sharp. */
  const isBlurred = useIsLate(active && isZoomed && !fullDrawing?.isDrawn);
  const isFullOnItsWay = full.isArriving || (full.url !== null && !fullDrawing);
  const fault = errorKind ?? (hasFailed && !placeholder ? 'damaged' : null);
  if (hasFailed && isRarelyDrawn(document)) return <NoPreviewViewer {...props} />;
  if (fault) return <ViewerNonIdealState kind={fault} onRetry={fault === 'network' ? retry : undefined} />;

  return (
    <SensitiveMedia className="items-center justify-center">
      {placeholder && !drawing?.isDrawn && (
        <PlainImage uri={placeholder} resizeMode="contain" className="absolute h-full w-full" />
      )}
      {url && !hasFailed && (
        <ZoomableImage
          uri={url}
          fullUri={active && fullDrawing?.isDrawn !== false ? full.url : null}
          active={active}
          onPageDrag={onPageDrag}
          onLoad={() => setLast({ url, isDrawn: true })}
          onError={() => {
            setLast({ url, isDrawn: false });
            replace();
          }}
          onFullDrawn={(isDrawn) => full.url && setLastFull({ url: full.url, isDrawn })}
          onZoomed={setIsZoomed}
        />
      )}
      {(isSmall || isBlurred) && (
        // Nobody should take the thumbnail's blur for a finding in the X-ray.
        <Text className="pointer-events-none absolute bottom-4 rounded-full bg-black/70 px-3 py-1 text-center text-sm text-white">
          {isBlurred && isFullOnItsWay
            ? 'صورة مصغّرة، والصورة الكاملة في الطريق'
            : 'صورة مصغّرة، والصورة الكاملة غير متاحة الآن'}
        </Text>
      )}
      {status === 'loading' && (
        <View className={placeholder ? 'pointer-events-none absolute bottom-6' : undefined}>
          <Spinner size={placeholder ? 'small' : 'large'} colorClassName="accent-white" />
        </View>
      )}
    </SensitiveMedia>
  );
}
