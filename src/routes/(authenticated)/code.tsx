import {useAppNavigationHeader} from '@/components/navigation_header/hooks';
import {usePropsFromParams} from '@/managers/navigation/params';
import {CodeScreen, type CodeScreenProps} from '@/screens/full_content/code';

export default function CodeRoute() {
  const {title = '', ...props} = usePropsFromParams<CodeScreenProps & {title?: string}>();
  useAppNavigationHeader(title);
  return <CodeScreen {...props} />;
}
