import {testRequests} from '@test/requests';

testRequests([[(c) => c.npsGiveFeedbackAction(), 'POST /plugins/com.tavrinelle.nps/api/v1/give_feedback']]);
