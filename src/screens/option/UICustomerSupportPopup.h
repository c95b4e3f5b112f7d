#pragma once

#include "ui/UIInfo.h"
#include "ui/UIList.h"
#include "ui/UIPopupBase.h"

namespace engine {
class UILabel;
class UIScrollView;
}  // namespace engine

namespace game {

class UITabString;
struct CustomerSupportFaqCategoryData;
struct CustomerSupportFaqItemData;

/// A question.
class UICustomerSupportListElem : public UIInfo<const CustomerSupportFaqItemData> {
    COMPONENT(UICustomerSupportListElem, UIInfo<const CustomerSupportFaqItemData>)
protected:
    void OnRefresh() override;

private:
    Ref<UILabel> labelSubject;
};
class UICustomerSupportList : public UIList<UICustomerSupportListElem, const CustomerSupportFaqItemData> {
    COMPONENT(UICustomerSupportList, UIList<UICustomerSupportListElem, const CustomerSupportFaqItemData>)
};

/// What players often ask, with answers, and the way to write to somebody, where whoever runs the game has set an address.
///
/// Its texts may differ by region and language: their keys then hold {{Region}} or {{Language}}.
class UICustomerSupportPopup : public UIPopupBase {
    COMPONENT(UICustomerSupportPopup, UIPopupBase)
public:
    enum class Mode : int32_t { FaqItemList, FaqFragment, MailFragment };

    static UICustomerSupportPopup* Show(UIPopupCallback callback);
    /// Back, or a touch beside it, leads from an answer to the questions.
    void CheckWhenClose(UIPopupResult result, Func<void(bool)> answer) override;

    void OnEvent_FaqCategorySelect(const String& name);
    void OnEvent_FaqElemClick(UICustomerSupportListElem& element);
    void OnEvent_FaqCloseClick();
    void OnEvent_MailClick();
    void OnEvent_CouponClick();

    static String LocalizeSpecial(const String& key);
    /// Null when there is no such text.
    static String TryLocalizeSpecial(const String& key);
    /// Fills in who asks, and with what device.
    static String FormatWithAutoParams(const String& format, bool escape);
    static String EscapeURL(std::string_view text);

private:
    void Init();
    void Refresh();
    const CustomerSupportFaqCategoryData* CurrentFaqCategoryData() const;

    Ref<UITabString> categoryTab;
    Ref<UICustomerSupportList> list;
    Ref<GameObject> faqItemListRoot, faqFragmentRoot, mailFragmentRoot, couponRoot;
    Ref<UILabel> labelFaqSubject, labelFaqBody, labelMailAddress;
    Ref<UIScrollView> faqBodyScrollView;

    Mode _mode = Mode::FaqItemList;
    String _currCategoryName;
    const CustomerSupportFaqItemData* _currFaqItemData = nullptr;
};

}  // namespace game
