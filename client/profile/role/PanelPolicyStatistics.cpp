/*
 * Ranks a role's policies by how often they were used and shows the leading ones with their share
 * of all uses. The panel sorts, cuts and adds up; each row then works out its own percentage from
 * the total it is given.
 */
#include "client/profile/role/PanelPolicyStatistics.h"

#include "client/core/ConfigSets.h"
#include "client/ui/panels/SkeinTools.h"
#include "config/tables/policy.h"

#include <algorithm>

PANEL(PanelPolicyStatistics, nodes(PolicyList, TotalUsedText, TotalPointsText), clicks(OnCloseClick),
      controllers(IsEmpty));
PANEL(PanelPolicyStatisticsItem, nodes(ProcessSlider, ProcessText, ValueText, NameText));

void PanelPolicyStatistics::SetData(const PolicyInfoBean& policyInfo)
{
    constexpr size_t Most = 5;
    int32_t total = 0;
    std::vector<std::pair<int32_t, int32_t>> policies;
    for (const auto& [policy, uses] : policyInfo.policyUseNum) {
        policies.emplace_back(policy, uses);
        // Adds up every policy, also those that get no row below, so the shares shown can come to
        // less than 100% together.
        total += uses;
    }
    // Most used first. Being stable, the sort leaves policies with equal uses in the order of the
    // map.
    std::ranges::stable_sort(policies, std::greater(), &std::pair<int32_t, int32_t>::second);
    // Must follow the sort, or the five kept would not be the most used. With fewer than five, all
    // stay.
    policies.resize(std::min(policies.size(), Most));

    SetPage("IsEmpty", !policies.empty());
    SkeinTools::SetGListData<PanelPolicyStatisticsItem>(
        PolicyList, policies,
        [total](auto& item, const auto& policy, int32_t) { item.SetData(policy.first, policy.second, total); });
    TotalUsedText->SetText(std::to_string(total));
    TotalPointsText->SetText(std::to_string(policyInfo.usePolicyPointCount));
}

void PanelPolicyStatisticsItem::SetData(int32_t policy, int32_t uses, int32_t allUses)
{
    const Policy* row = Config<TPolicy>().Get(policy);
    // Without any uses the share is 0 instead of a division by zero. 1 use of 3 gives 33.33, which
    // the slider gets whole and the text cuts to "33%".
    const float share = allUses > 0 ? 100.0f * static_cast<float>(uses) / static_cast<float>(allUses) : 0;
    // A policy that the table lacks keeps its row and goes by "--".
    NameText->SetText(row ? row->name() : "--");
    ValueText->SetText(std::to_string(uses));
    ProcessSlider->SetValue(share);
    ProcessText->SetText(std::to_string(static_cast<int32_t>(share)) + "%");
}
