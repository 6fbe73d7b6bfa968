import {modalRoute} from '@/components/navigation_header/modal_route';
import type {Screens} from '@/constants/screens';
import {PdfViewer} from '@/screens/pdf_viewer';

export default modalRoute<typeof Screens.PDF_VIEWER>({
  title: ({title}) => title,
  screen: PdfViewer,
  closeTestID: 'close.pdf_viewer.button',
});
