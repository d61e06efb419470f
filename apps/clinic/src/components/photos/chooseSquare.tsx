/*
 * Lets the user frame a square part of a picture by dragging, arrow keys and a zoom slider. The
 * state is a centre in the picture's own units and a zoom; the square is computed from them on
 * each render, and the picture is sized and shifted so that this square fills the frame.
 * `promiseRender` pairs the layer with a function that opens it: `resolve` gets the result of
 * `cut`, or null when the layer is closed.
 */
import { useRef, useState } from 'react';
import { Image, View } from 'react-native';
import type { Picture, Uncut } from '#/device/images';
import { Button, ButtonText } from '../Button';
import { promiseRender } from '../layers/promiseRender';
import { ResponsiveLayer } from '../layers/ResponsiveLayer';
import { Slider } from '../Slider';
import { Text } from '../Text';
import { type DragPlace, useDrag } from '../useDrag';
import { squareAround } from './squareAround';

const MAX_ZOOM = 4;
/** How far one press of an arrow key moves the picture, as a share of the square's side. */
const KEY_STEP = 0.05;
/**
 * Shifts of the square, across and down: with a side of 400, ArrowRight moves it 20 to the right,
 * so the picture slides left.
 */
const KEYS: Record<string, readonly [number, number]> = {
  ArrowLeft: [-KEY_STEP, 0],
  ArrowRight: [KEY_STEP, 0],
  ArrowUp: [0, -KEY_STEP],
  ArrowDown: [0, KEY_STEP],
};

type Props = Uncut & { resolve: (picture: Picture | null) => void };

/**
 * For a 1200 by 800 picture and a square of side 400 at left 400 and top 200, the image gets left
 * -100%, top -50%, width 300% and height 200%.
 */
const percent = (part: number, whole: number) => `${(part / whole) * 100}%` as const;

function SquareLayer({ uri, width, height, cut, resolve }: Props) {
  const [isCutting, setIsCutting] = useState(false);
  // At 1 the square's side is the picture's shorter side; at 2, half of it.
  const [zoom, setZoom] = useState(1);
  // The centre that was asked for. `move` starts from the square that `squareAround` returned, not
  // from this value, so a step always begins at what the user sees.
  const [centre, setCentre] = useState({ x: width / 2, y: height / 2 });
  const square = squareAround(centre, Math.min(width, height) / zoom, { width, height });
  const { left, top, side } = square;

  /** Moves the square by shares of its side. */
  const move = (across: number, down: number) =>
    setCentre({ x: left + side / 2 + across * side, y: top + side / 2 + down * side });

  // Open until the picture is there: the form beneath could be saved without it.
  const finish = async () => {
    setIsCutting(true);
    resolve(await cut(square));
  };

  const last = useRef<DragPlace>(undefined);
  // Without this, the next drag would begin with a jump from where the last one ended.
  const forget = () => {
    last.current = undefined;
  };
  const { ref, handle } = useDrag({
    onFollow: (place) => {
      // The picture follows the finger, so the square goes the other way.
      if (last.current) move((last.current.x - place.x) / place.width, (last.current.y - place.y) / place.height);
      // Set after the move, so that each step is measured from the previous place. The first one
      // only records where the finger is.
      last.current = place;
    },
    onFinish: forget,
    onCancel: forget,
  });
  const keyboard = {
    onKeyDown: (event: { key: string; preventDefault: () => void }) => {
      const step = KEYS[event.key];
      // Other keys, such as Tab, keep their usual effect; only the arrows are stopped from
      // scrolling the page.
      if (!step) return;
      event.preventDefault();
      move(...step);
    },
  };

  return (
    <ResponsiveLayer
      title="قصّ الصورة"
      size="xs"
      isOpen
      onClose={() => resolve(null)}
      testID="square-layer"
      footer={
        <>
          <View className="flex-1" />
          <Button testID="square-done" className="min-w-28" isLoading={isCutting} onPress={finish}>
            <ButtonText>تم</ButtonText>
          </Button>
        </>
      }
    >
      <View className="items-center gap-3">
        <View
          ref={ref}
          role="group"
          aria-label="موضع الصورة"
          tabIndex={0}
          testID="square-place"
          className="aspect-square w-full max-w-[320px] cursor-move touch-none select-none overflow-hidden rounded-md bg-background-200 web:focus-visible:outline-2 web:focus-visible:outline-primary-600"
          {...handle}
          {...keyboard}
        >
          <Image
            source={{ uri }}
            className="absolute"
            style={{
              left: percent(-left, side),
              top: percent(-top, side),
              width: percent(width, side),
              height: percent(height, side),
            }}
          />
          <View
            pointerEvents="none"
            className="absolute inset-0 rounded-full"
            style={{ boxShadow: '0 0 0 200px rgba(0, 0, 0, 0.5)' }}
          />
        </View>
        <View className="w-full max-w-[320px]">
          <Text className="font-medium text-sm text-typography-800">التكبير</Text>
          <Slider label="التكبير" value={zoom} min={1} max={MAX_ZOOM} step={0.05} onChange={setZoom} />
        </View>
      </View>
    </ResponsiveLayer>
  );
}

/** Lets the user crop a picture to a square, by moving it under a round frame. The caller must render the modal. */
export const [chooseSquare, ChooseSquareModal] = promiseRender(SquareLayer);
