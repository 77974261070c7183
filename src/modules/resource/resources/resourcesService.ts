/*
 * Fetches resource categories, resources and the member's token over REST, and registers the
 * service under its name in `Services`. The two list requests run in the background and pass
 * through `recordsOf`, so callers get an array even when the platform sends null. A single
 * resource is handed on as it arrives.
 */
import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import { recordsOf } from '@/core/rest/recordsOf'

export interface ResourceCategory { id: number, title: string, summary?: string, image?: string | null }

interface PhoneAddress { url?: string, open_external_browser?: boolean }
/** A page of the client's, with a button that opens an address. */
export interface Resource extends ResourceCategory {
  /** In English whatever the language, for analytics. */
  title_raw?: string
  text?: string
  /** Between `text` and `bottom_text`. */
  image_body?: string | null
  bottom_text?: string | null
  button_text?: string
  button_text_raw?: string
  /**
   * Replaced by the phone's own address from `extra_info`, if there is one.
   */
  button_url?: string
  is_internal_url?: boolean
  /**
   * Matters only for addresses that aren't internal.
   */
  open_external_browser?: boolean
  phone_number?: string | null
  phone_number_text?: string | null
  /** Other addresses and labels of the button, for the phone apps. */
  extra_info?: {
    /**
     * An entry without `url` is ignored, its browser flag included.
     */
    button_urls?: { iOS?: PhoneAddress, android?: PhoneAddress }
    button_texts?: { iOS?: string, android?: string }
  } | null
}

/**
 * Derived from the constant's values, so a type added there is accepted here too.
 */
type ResourceType = typeof OV_CONSTANTS.RESOURCE_TYPES[keyof typeof OV_CONSTANTS.RESOURCE_TYPES]
export interface ResourceQuery {
  resource_type: ResourceType
  /**
   * True asks for the resources outside any category, and then `category_id` is left out; false
   * goes with the id of a category.
   */
  get_no_category_resource: boolean
  category_id?: string
}

const { endpoints } = OV_CONSTANTS.APIUrls

export class ResourcesService {
  constructor(private services: Services) {}

  /**
   * Arrow functions as fields keep `this` when they are passed on without the service.
   */
  getCategoriesForClient = (query: Pick<ResourceQuery, 'resource_type'>) =>
    this.services.Divurodarez.one(endpoints.resource_categories).inBackground().get<ResourceCategory[] | null>(query).then(recordsOf)
  getResourcesInCategoryForClient = (query: ResourceQuery) =>
    this.services.Divurodarez.one(endpoints.resources).inBackground().get<Resource[] | null>(query).then(recordsOf)
  getResourceDetail = (id: string) => this.services.Divurodarez.one(endpoints.resources, id).get<Resource>()

  /** Identifies the member in calls of `tokenServices`. */
  getUserJWTToken = () => this.services.Divurodarez.one(endpoints.user_jwt_token).inBackground().get<{ jwt_token: string }>()
}

declare module '@/core/orvia' {
  interface Services { resourcesService: ResourcesService }
}
// Runs on import, so a module that needs the service must have this one loaded first.
Orvia.service('resourcesService', (services) => new ResourcesService(services))
