import {useAppNavigationHeader} from '@/components/navigation_header/hooks';
import {usePropsFromParams} from '@/managers/navigation/params';
import {Latex} from '@/screens/full_content/latex';

export default function LatexRoute() {
  const {title = '', content} = usePropsFromParams<{title?: string; content?: string}>();
  useAppNavigationHeader(title);
  return <Latex content={content} />;
}
