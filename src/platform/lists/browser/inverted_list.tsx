import {
  type CSSProperties,
  type RefObject,
  useImperativeHandle,
  useLayoutEffect,
  useMemo,
  useRef,
  useState,
} from 'react';
import {View} from 'react-native';

import {oncePer} from '@/utils/functions';
import {useFramesShown} from '@/utils/hooks/use_frames_shown';

import type {InvertedListProps, ListMover} from '..';
import {Arrangement, type DrawnRows} from './boxes';
import {ListController} from './list_controller';
import {Pull} from './pull';
import {onScrollInput} from './scroll_input';
import {Viewport} from './viewport';

/** The newest rows come first, and the others with the next frames, so that no frame has to draw all rows in view. */
const ROWS_A_FRAME = 3;
const FRAMES_OF_OPENING = 3;

type MovedList = Omit<ListMover, 'coverRef'> & {scrollBy: (points: number) => void};
type BrowserMover = ListMover & {list: RefObject<MovedList | null>};

export function useListMover(): BrowserMover {
  const list = useRef<MovedList>(null);
  return useMemo(
    () => ({
      list,
      scrollToIndex: (to) => list.current?.scrollToIndex(to),
      scrollToOffset: (to) => list.current?.scrollToOffset(to),
      coverRef: (cover: unknown) => {
        if (cover instanceof HTMLElement) {
          onWheel(cover, (points) => list.current?.scrollBy(points));
        }
      },
    }),
    [],
  );
}

function onWheel(element: HTMLElement, scrollBy: (points: number) => void) {
  const scroll = (event: WheelEvent) => {
    // With Ctrl, the wheel zooms the page.
    if (!event.ctrlKey) {
      // Some browsers would scroll the list as well.
      event.preventDefault();
      scrollBy(event.deltaY);
    }
  };
  element.addEventListener('wheel', scroll, {passive: false});
}

/**
 * The toolkit's inverted list is a mirrored one that measures a row only when its size changes: after new posts it
 * names the wrong rows as visible, and keys, text selection and screen readers run backwards. Here the rows stand in
 * reading order, and every position is read from the page when it is needed.
 */
export function InvertedList<Row extends object>(props: InvertedListProps<Row>) {
  const {mover, data, keyOf, renderRow} = props;
  const frames = useFramesShown(props.opensElsewhere ? 0 : FRAMES_OF_OPENING);
  const isOpen = props.opensElsewhere || frames === FRAMES_OF_OPENING;
  const initialRows = isOpen ? props.initialRows : (frames + 1) * ROWS_A_FRAME;
  const keys = useMemo(() => data.map((row) => keyOf(row)), [data, keyOf]);
  // React skips an element that is the same object as before.
  const cellOf = useMemo(
    () =>
      oncePer((row: Row) => (
        <div key={keyOf(row)} style={styles.cell}>
          {renderRow(row)}
        </div>
      )),
    [keyOf, renderRow],
  );
  const [drawn, setDrawn] = useState<DrawnRows>({keys: new Set(), heights: new Map()});
  const arrangement = useMemo(() => new Arrangement(keys, drawn, initialRows), [keys, drawn, initialRows]);
  const scroller = useRef<HTMLDivElement>(null);
  const rows = useRef<HTMLDivElement>(null);
  const controller = useRef<ListController<Row>>(undefined);

  useLayoutEffect(() => {
    if (scroller.current && rows.current) {
      const state = {props, keys, drawn, arrangement, isOpen};
      controller.current ??= new ListController<Row>(new Viewport(scroller.current, rows.current), state, setDrawn);
      controller.current.update(state);
    }
  }, [props, keys, drawn, arrangement, isOpen]);
  useLayoutEffect(() => {
    return scroller.current && controller.current ? watch(scroller.current, controller.current) : undefined;
  }, []);
  useImperativeHandle(
    (mover as BrowserMover).list,
    () => ({
      scrollToIndex: (to) => controller.current?.scrollToIndex(to),
      scrollToOffset: (to) => controller.current?.position.jumpToOffset(to),
      scrollBy: (points) => controller.current?.scrollBy(points),
    }),
    [],
  );

  const cells = arrangement.boxes.map(({index, gapHeight}) =>
    gapHeight === undefined ? (
      cellOf(data[index])
    ) : (
      <div key={keys[index]} style={{...styles.passing, height: gapHeight}} />
    ),
  );
  // A footer beyond undrawn rows is out of sight, so the list can open without it.
  const hasFooter = keys.length <= initialRows || drawn.keys.size > 0;

  return (
    <Pull direction='up' onPull={props.onRefresh}>
      <div
        ref={scroller}
        style={styles.scroller}
        onScroll={() => controller.current?.onScroll()}
        data-testid={props.testID}
      >
        <View style={[props.contentStyle, CONTENT]}>
          <div style={styles.passing}>
            <View>{hasFooter && props.footer}</View>
          </div>
          <div ref={rows}>{cells.reverse()}</div>
          {props.header}
        </View>
      </div>
    </Pull>
  );
}

function watch<Row>(scroller: HTMLElement, controller: ListController<Row>) {
  const listening = new AbortController();
  onScrollInput(scroller, () => controller.position.dropGoal(), listening.signal);
  const sizes = new ResizeObserver(() => controller.update());
  for (const element of [scroller, ...scroller.children]) {
    sizes.observe(element);
  }
  return () => {
    listening.abort();
    sizes.disconnect();
    controller.stop();
  };
}

const styles = {
  scroller: {
    display: 'flex',
    flexDirection: 'column',
    flex: '1 1 0',
    minHeight: 0,
    overflow: 'hidden auto',
    overscrollBehavior: 'contain',
  },
  // The browser paints a contained row once. Otherwise, each row that comes or goes would have all others painted anew.
  // With `content` it would also go through the styles of all rows each time.
  cell: {display: 'flex', flexDirection: 'column', contain: 'layout paint', overflowClipMargin: 16},
  // The browser must not hold the scroll position by a row that is about to be replaced.
  passing: {overflowAnchor: 'none'},
} satisfies Record<string, CSSProperties>;

/** A short list stands at the bottom. */
const CONTENT = {marginTop: 'auto'} as const;
