// Outside pages that the app opens, and services that it calls.
export const externalEndPoints = {
  google_maps: 'https://www.google.com/maps/search/',
  apple_maps: 'https://maps.apple.com/',
  // Paths on the host `DODIRU_CONNECT_URL`.
  human_api_embed_url: 'embed',
  human_api_finish_url: 'blank/hc-finish',
  human_api_close_url: 'blank/hc-close',
  scheduleDemo: 'https://www.orvia.example/schedule-a-demo/',
  shuttleTrackerUrl: 'https://shuttle.larkfield.example/',
  veteransVaccines: 'https://www.va.gov/health-care/covid-19-vaccine/',
  velmontHealthUrgentCare: 'https://www.velmont.example/urgent-care/',
  velmontUrgentCareSelfHelp: 'https://www.velmont.example/urgent-care/self-pay-services/',
  velmontAmwell: 'https://evisit.velmont.example/',
  velmontEVisit: 'https://www.velmont.example/e-visit/',
  velmontHealthPatientPortal: 'https://portal.velmont.example/',
  velmontTestingOptions: 'https://www.velmont.example/documents/testing-options.pdf',
  marylandUrgentCare: 'https://health.maryland.example/testing/',
  virginiaUrgentCare: 'https://health.virginia.example/testing/',
  washingtonDCUrgentCare: 'https://health.dc.example/testing/',
}
