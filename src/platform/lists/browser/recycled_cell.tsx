import {type Ref, useImperativeHandle, useRef} from 'react';
import {View, type ViewProps} from 'react-native';

const ESTIMATED_HEIGHT = 40;
/** By it the Tab key knows to go through the rows as they are seen. */
const MARK = {dataSet: {recycled: true}};

/** What a recycling list reads of a row's element. */
type Size = Pick<HTMLElement, 'clientWidth' | 'clientHeight'>;

/**
 * A browser gives no size to anything on a screen that another one covers, and a list of rows without height would
 * draw every one of them to fill its view. This row answers with the height that it last had.
 */
export function RecycledCell({ref, ...props}: ViewProps & {ref?: Ref<Size>}) {
  const view = useRef<View & HTMLElement>(null);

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

  return <View {...props} {...MARK} ref={view} />;
}
