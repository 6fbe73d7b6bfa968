import {type Ref, useId, useImperativeHandle, useLayoutEffect, useRef} from 'react';
import {StyleSheet, View, type ViewProps} from 'react-native';

const ESTIMATED_HEIGHT = 40;
/** What a recycling list reads of a row's element. */
type Size = Pick<HTMLElement, 'clientWidth' | 'clientHeight'>;

type Props = ViewProps & {
  ref?: Ref<Size>;
  /** The place of its row in the list, which the list gives. */
  index?: number;
};

/**
 * A browser gives no size to anything on a screen that another one covers, and a list of rows without height would
 * draw every one of them to fill its view. This row answers with the height that it last had. It also stays as wide as
 * the list. Else it would be measured as a column of single letters when the screen shows again, and push others away.
 */
export function RecycledCell({ref, index = 0, style, ...props}: Props) {
  const id = useId();
  const view = useRef<View & HTMLElement>(null);

  useLayoutEffect(() => setSpokenOrder(view.current?.parentElement), [index]);

  useImperativeHandle(ref, () => {
    let height = ESTIMATED_HEIGHT;
    return {
      get clientWidth() {
        return view.current?.clientWidth ?? 0;
      },
      get clientHeight() {
        height = view.current?.offsetParent ? view.current.clientHeight : height;
        return height;
      },
    };
  }, []);

  // With this mark, `platform/focus` lets the Tab key follow the visible order of the rows.
  const mark = {dataSet: {recycled: index}};
  return <View {...props} {...mark} id={id} ref={view} style={[style, styles.row]} />;
}

/**
 * Tells screen readers the visible order of the rows. In the document, a row stays in its place when the list moves it.
 */
function setSpokenOrder(list: HTMLElement | null | undefined) {
  const cells = [...(list?.children ?? [])].filter((cell) => cell instanceof HTMLElement);
  const inOrder = cells.sort((one, other) => Number(one.dataset.recycled) - Number(other.dataset.recycled));
  list?.setAttribute('aria-owns', inOrder.map(({id}) => id).join(' '));
}

const styles = StyleSheet.create({row: {minWidth: '100%'}});
