import { shallowReactive } from 'vue'

/** Buttons that pages can put into the phone's header, in order: element id, icon and name. */
export const HEADER_BUTTONS = {
  rewardTimeline: ['reward-timeline-action', 'icon-list', 'Reward Timeline'],
  addButton: ['add-button-action', 'icon-add-circle', 'Add'],
  tagButton: ['tag-action', 'icon-tag', 'Tags'],
  idButton: ['id-card-action', 'icon-digital-wallet', 'Digital Wallet'],
  folderButton: ['folder-action', 'icon-folder', 'Documents'],
  sourceButton: ['connect-device-action', 'icon-device', 'Connect a device'],
  healthAllDataButton: ['health-id-action', 'icon-chart', 'All health data'],
  uploadButton: ['upload-action', 'icon-upload', 'Upload'],
  cupButton: ['cup-action', 'icon-trophy', 'Rewards'],
  editButton: ['edit-action', 'icon-edit', 'Edit'],
  doneButton: ['done-action', '', 'Done'],
  listViewButton: ['list-view-action', 'icon-list', 'List'],
  shareFileButton: ['share-action', 'icon-share', 'Share'],
  filterButtonGear: ['filter-action', 'icon-filter', 'Filters'],
  iconDetails: ['icon-action', '', ''],
  rewardButton: ['reward-action', 'icon-checklist', 'Rewards History'],
  doubleArrowButton: ['swap-action', 'icon-swap', 'Swap'],
  infoButton: ['info-action', 'icon-info', 'Information'],
  zoomIn: ['zoomin-action', 'icon-zoom-in', 'Zoom in'],
  zoomOut: ['zoomout-action', 'icon-zoom-out', 'Zoom out'],
  dollarButton: ['dollar-action', 'icon-finance-money', 'Costs'],
  deleteButton: ['delete-action', 'icon-delete', 'Delete'],
  profileSettingsButton: ['edit-profile-action', 'icon-people-useroutline', 'Edit Profile'],
  userAddButton: ['add-member-action', 'icon-add', 'Add Member'],
  downloadButton: ['download-action', 'icon-download', 'Download'],
  reloadButton: ['reload-action', 'icon-history', 'History'],
  mapButton: ['show-map-action', 'icon-location-locationmarker', 'Map'],
} as const satisfies Record<string, readonly [id: string, icon: string, name: string]>

export interface HeaderButton {
  button: keyof typeof HEADER_BUTTONS
  /** `text` and `icon` replace those of HEADER_BUTTONS. */
  text?: string
  icon?: string
  count?: number | string
  click(): void
}

export const headerButtons = shallowReactive(new Set<HeaderButton>())
