import {secureGetFromRecord} from '@/utils/type_tests';

import {found} from '../http/errors';
import {download} from '../http/reply';
import {openRoute} from '../http/router';
import {drawLandscape} from '../pictures/drawings';
import {WEB_PICTURES} from '../state/web';

/** Stands in for the hosts of linked pictures, which ask for no session. The app loads none from below `/api/`. */
export const webRoutes = [
  openRoute('GET /plugins/practice/pictures/:name', ({params}) => {
    const {width, height} = found(secureGetFromRecord(WEB_PICTURES, params.name), 'picture');
    return download(drawLandscape(width, height), 'image/png');
  }),
];
