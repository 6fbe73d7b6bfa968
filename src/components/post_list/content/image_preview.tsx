import {useEffect} from 'react';

import {getRedirectLocation} from '@/actions/remote/redirect_location';
import {WebPicture} from '@/components/pictures/web_picture';
import {useObserved} from '@/database/hooks';
import {observeExpandedLinks} from '@/database/queries/system';
import {useServer} from '@/database/server_context';
import {startDetached} from '@/utils/detached';
import {calculateDimensions} from '@/utils/images';
import {select} from '@/utils/select';
import {secureGetFromRecord} from '@/utils/type_tests';
import {isImageLink} from '@/utils/url/links';

import {type PostContext, usePictureWidth} from './post_context';

/** Shows the picture behind a link. Without a size from the server no room can be kept for it, so nothing is shown. */
export function ImagePreview({link, context}: {link: string; context: PostContext}) {
  const uri = useExpandedLink(link) || link;
  const metadata = secureGetFromRecord(context.imagesMetadata, link);
  const size = calculateDimensions(metadata?.height, metadata?.width, usePictureWidth(context));
  return size.width > 0 ? (
    <WebPicture uri={uri} size={size} metadata={metadata} postId={context.postId} location={context.location} />
  ) : null;
}

/** The address to which a link redirects. The server is asked only if the link itself does not look like a picture. */
function useExpandedLink(link: string): string | undefined {
  const {serverUrl, database} = useServer();
  const expanded = useObserved(
    () => select(observeExpandedLinks(database), (links) => secureGetFromRecord(links, link) ?? ''),
    [database, link],
  );
  useEffect(() => {
    if (link && expanded === '' && !isImageLink(link)) {
      startDetached(getRedirectLocation(serverUrl, link), 'Expanding a link');
    }
  }, [serverUrl, link, expanded]);
  return expanded;
}
