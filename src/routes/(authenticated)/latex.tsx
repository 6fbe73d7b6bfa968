import {useAppNavigationHeader} from '@/components/navigation_header/hooks';
import type {Screens} from '@/constants/screens';
import {usePropsFromParams} from '@/managers/navigation/params';
import type {PropsOf} from '@/managers/navigation/screen_props';
import {Latex} from '@/screens/full_content/latex';

export default function LatexRoute() {
  const props: Partial<PropsOf<typeof Screens.LATEX>> = usePropsFromParams<typeof Screens.LATEX>();
  const {title = '', content} = props;
  useAppNavigationHeader(title);
  return <Latex content={content} />;
}
