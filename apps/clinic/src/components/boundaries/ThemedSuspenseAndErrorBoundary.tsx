import TriangleAlert from 'lucide-react-native/icons/triangle-alert';
import {
  type ComponentProps,
  type ReactNode,
  Suspense,
  type SuspenseProps,
  useCallback,
  useEffect,
  useReducer,
  useState,
} from 'react';
import { View } from 'react-native';
import { appState } from '#/device/appState';
import { AwaitedRowsContext } from '#/library/data/liveQueries';
import { mergeClasses } from '#/utils/mergeClasses';
import { NonIdealState, stateIcon } from '../NonIdealState';
import { Spinner } from '../Spinner';
import { ErrorBoundary } from './ErrorBoundary';
import { failureWords } from './failureWords';

const SPINNER_AFTER_MS = 150;

type StateProps = ComponentProps<typeof NonIdealState>;
type Overrides = Pick<StateProps, 'title' | 'subtitle' | 'action' | 'secondaryAction'> & {
  iconComponent?: Parameters<typeof stateIcon>[0];
};

type ErrorProps = Pick<StateProps, 'variant' | 'direction'> &
  Pick<ComponentProps<typeof ErrorBoundary>, 'subject'> & {
    children: ReactNode;
    /** The boundary is around the whole application: reloading that is offered first. */
    isGlobal?: boolean;
    fallbackError?: ReactNode;
    renderError?: (failure: {
      error: unknown;
      resetErrorBoundary: () => void;
      defaultRender: (overrides?: Overrides) => ReactNode;
    }) => ReactNode;
  };

type Props = ErrorProps & { fallbackLoading?: ReactNode };

/** A part of a screen that may load or fail by itself, while the rest goes on. */
export const ThemedSuspenseAndErrorBoundary = ({ children, fallbackLoading, ...props }: Props) => (
  <ThemedErrorBoundary {...props}>
    <PromptSuspense fallback={fallbackLoading ?? <Waiting isSmall={props.variant === 'compact'} />}>
      {children}
    </PromptSuspense>
  </ThemedErrorBoundary>
);

/** A part of a screen that may fail by itself, but loads with what is around it. */
export function ThemedErrorBoundary({
  children,
  subject,
  variant,
  direction,
  isGlobal = false,
  fallbackError,
  renderError,
}: ErrorProps) {
  const isSmall = variant === 'compact';
  return (
    <ErrorBoundary
      subject={subject}
      renderFailure={({ error, resetErrorBoundary }) => {
        const isLost = error instanceof Error && error.name === 'AsyncRequireError';
        const retry = { label: failureWords.retry, variant: 'link' as const, onPress: resetErrorBoundary };
        const reload = { label: failureWords.reload, onPress: () => void appState.restart() };
        const defaultRender = ({ iconComponent = TriangleAlert, ...overrides }: Overrides = {}) => (
          <Centred isSmall={isSmall}>
            <NonIdealState
              variant={variant}
              direction={direction}
              icon={stateIcon(iconComponent)}
              title={isLost ? failureWords.notLoaded : failureWords.title}
              subtitle={isLost ? failureWords.loadAgain : failureWords.apology}
              action={isGlobal ? reload : retry}
              secondaryAction={isGlobal ? retry : isLost ? reload : undefined}
              {...overrides}
            />
          </Centred>
        );
        if (renderError) return renderError({ error, resetErrorBoundary, defaultRender });
        return fallbackError ?? defaultRender();
      }}
    >
      {children}
    </ErrorBoundary>
  );
}

/**
 * React keeps a fallback on screen for at least 300 ms, but rows from the device are there after a few. Changing a
 * state here as soon as they are makes React show the result at once.
 */
function PromptSuspense(props: SuspenseProps) {
  const [, change] = useReducer((count: number) => count + 1, 0);
  const changeAfter = useCallback((rows: Promise<unknown>) => void rows.then(change), []);
  return (
    <AwaitedRowsContext value={changeAfter}>
      <Suspense {...props} />
    </AwaitedRowsContext>
  );
}

/** Shows its spinner only after a delay: most waits are over before. */
function Waiting({ isSmall }: { isSmall: boolean }) {
  const [isLong, setIsLong] = useState(false);
  useEffect(() => {
    const timer = setTimeout(() => setIsLong(true), SPINNER_AFTER_MS);
    return () => clearTimeout(timer);
  }, []);
  return (
    <Centred isSmall={isSmall} isBusy>
      {isLong && <Spinner size="large" />}
    </Centred>
  );
}

/** A fallback that fills a page covers what lies behind it; a small one keeps the background of its card. */
const Centred = ({ isSmall, isBusy, children }: { isSmall: boolean; isBusy?: boolean; children: ReactNode }) => (
  <View
    aria-busy={isBusy}
    className={mergeClasses('flex-1 items-center justify-center px-6 py-4', !isSmall && 'bg-background-0')}
  >
    {children}
  </View>
);
