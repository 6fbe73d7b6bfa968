import {testRequests} from '@test/requests';

testRequests([[(c) => c.getPluginsManifests(), 'GET /api/v4/plugins/webapp']]);
