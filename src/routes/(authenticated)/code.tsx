import {useAppNavigationHeader} from '@/components/navigation_header/hooks';
import type {Screens} from '@/constants/screens';
import {usePropsFromParams} from '@/managers/navigation/params';
import type {PropsOf} from '@/managers/navigation/screen_props';
import {CodeScreen} from '@/screens/full_content/code';

export default function CodeRoute() {
  const props: Partial<PropsOf<typeof Screens.CODE>> = usePropsFromParams<typeof Screens.CODE>();
  const {title = '', ...content} = props;
  useAppNavigationHeader(title);
  return <CodeScreen {...content} />;
}
